#include "Main.hpp"

int main(int count, char** arguments) { return ApplicationMain::run(count, arguments); }
