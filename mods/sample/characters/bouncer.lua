-- The script of a singer runs whenever that singer is in the song: characters/<name>.lua belongs to <name>.json.

local home = 0

function onCreatePost()
	home = getProperty('dad.y')
	setProperty('dad.color', getColorFromHex('A8D8FF'))
end

function opponentNoteHit(id, lane, noteType, isSustain)
	if isSustain then return end
	-- A little jump for every note. A tween with the same tag replaces the one before.
	setProperty('dad.y', home - 25)
	doTweenY('bounce', 'dad', home, 0.2, 'quadIn')
end
