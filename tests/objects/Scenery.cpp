/*
 * Checks pixel by pixel that endless scenery is continued by a mirrored copy on either side.
 */
#include "engine/Picture.hpp"
#include "objects/BGSprite.hpp"

TEST_CASE_FIXTURE(Drawn, "Endless scenery goes on as its mirror image") {
    const auto scenery = add(make<objects::BGSprite>("", 100, 0));
    scenery->loadGraphic(quarters(10));
    // Doubled in width, the picture covers 100 to 139, red before green. The copies reverse this,
    // so equal colours meet at the seams; at 181, past the right copy, nothing is drawn.
    scenery->scale->set(2, 1);
    scenery->updateHitbox();
    for (const int x : {99, 141}) CHECK(at(x, 5) == "000000");
    scenery->endless = true;
    for (const auto& [x, color] : {std::pair(61, "00FF00"),
                                   {99, "FF0000"},
                                   {101, "FF0000"},
                                   {139, "00FF00"},
                                   {141, "00FF00"},
                                   {179, "FF0000"},
                                   {181, "000000"}})
        CHECK(at(x, 5) == color);
}
