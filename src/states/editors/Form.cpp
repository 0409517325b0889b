#include "states/editors/Form.hpp"

namespace states::editors {

Ref<FlxUITabMenu> tabBox(std::initializer_list<const char*> names, double width, double height) {
    List<Ref<Record>> tabs;
    for (const char* name : names) tabs.push(new Record{{"name", name}, {"label", name}});
    const auto box = make<FlxUITabMenu>(nullptr, List<Ref<FlxUIButton>>(Null()), tabs, nullptr, true);
    box->resize(width, height);
    return box;
}

} // namespace states::editors
