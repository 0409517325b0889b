#include "objects/StrumNote.hpp"

namespace objects {

void StrumNote::construct(double x, double y, int lane, int side) {
    FlxSprite::construct(x, y);
    noteData = lane;
    player = side;
}

void StrumNote::update(double elapsed) { FlxSprite::update(elapsed); }
void StrumNote::reloadNote() {}
void StrumNote::postAddedToGroup() {}
void StrumNote::playAnim(const std::string&, bool) {}
std::string StrumNote::set_texture(const std::string& value) { return texture = value, value; }

} // namespace objects

CLASS(objects::StrumNote, "objects.StrumNote", FlxSprite) {
    MEMBERS(rgbShader, resetAnim, noteData, direction, downScroll, sustainReduce, player, texture, set_texture,
            useRGBShader, reloadNote, postAddedToGroup, update, playAnim);
}
