#include "states/stages/objects/TankmenBG.hpp"

CLASS(states::stages::objects::TankmenBG, "states.stages.objects.TankmenBG", FlxSprite) { STATICS(animationNotes); }
