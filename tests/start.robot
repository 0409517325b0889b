# What a newcomer does: the warning, the title, the main menu, and a song, here sung by the game itself.
wait 0.5
expect state == "states.FlashingState"
press ESCAPE
until state == "states.TitleState" within 5
wait 3
press ENTER
wait 1
press ENTER
until state == "states.MainMenuState" within 6
song tutorial
set states.PlayState.instance.cpuControlled = true
until states.PlayState.instance.endingSong == true within 120
expect states.PlayState.instance.songMisses == 0
stats
