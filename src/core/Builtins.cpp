// What scripts, property paths and the game call on strings, lists and maps.
#include "core/Class.hpp"

CLASS(Text, "String") {
    GETTER(length, [](Text& self) { return int(self.chars.size()); });
}

CLASS(ListData, "Array") {
    GETTER(length, [](ListData& self) { return int(self.items.size()); });
}

CLASS(MapData, "haxe.ds.StringMap") {}
CLASS(Record, "Record") {}
CLASS(FunctionData, "Function") {}
CLASS(EnumValue, "EnumValue") {}
CLASS(Class, "Class") {}
