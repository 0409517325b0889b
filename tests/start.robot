# What a newcomer does: the warning, the title, the main menu, and a song. The first three notes are played by key, the rest
# the game sings itself.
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
until backend.Conductor.songPosition >= 11530 within 20
press LEFT
until backend.Conductor.songPosition >= 12110 within 1
press DOWN
until backend.Conductor.songPosition >= 12690 within 1
press UP
expect states.PlayState.instance.songHits == 3
set states.PlayState.instance.cpuControlled = true
until states.PlayState.instance.endingSong == true within 120
expect states.PlayState.instance.songMisses == 0
stats
