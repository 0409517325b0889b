-- A note type of your own. The text file beside it sets fields of each such note, here its colours.

function goodNoteHit(id, lane, noteType, isSustain)
	if noteType ~= 'Gold Note' or isSustain then return end
	addScore(500)
	addHealth(0.1)
	playSound('confirmMenu', 0.3)
end

function noteMiss(id, lane, noteType, isSustain)
	if noteType == 'Gold Note' then
		cameraShake('game', 0.01, 0.2) -- how strong, how long
	end
end
