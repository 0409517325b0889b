-- An event of your own. Charts say when it comes, this file says what happens then.
-- The text file beside it is what the chart editor shows about it.

function onEvent(name, value1, value2, strumTime)
	-- Scripts hear of every event, not only of their own.
	if name ~= 'Spin Arrows' then return end

	local seconds = tonumber(value1) or 0.5
	for i = 0, 7 do
		setPropertyFromGroup('strumLineNotes', i, 'angle', 0)
		noteTweenAngle('spin' .. i, i, 360, seconds, 'cubeOut')
	end
end
