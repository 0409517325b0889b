#include "Main.hpp"
#include "engine/System.hpp"

int main(int count, char** arguments) { System::exit(ApplicationMain::run(count, arguments)); }
