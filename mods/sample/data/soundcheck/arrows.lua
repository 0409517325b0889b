-- A song script. Every .lua and .hx file in data/<song>/ runs while that song plays.
-- The game calls functions by their names: onCreatePost once, onUpdate in every frame, onBeatHit on every beat.
-- docs/scripting.md lists all of them, and everything that a script can call.

local sway = false

function onCreatePost()
	-- What the player chose on the mod's settings page. data/settings.json describes that page.
	sway = getModSetting('sway')

	-- A text needs a tag, by which the other functions find it.
	makeLuaText('hello', 'Everything here is made by mods/sample', 0, 20, 600)
	setTextSize('hello', 24)
	addLuaText('hello')
end

function onSongStart()
	-- Fade it out: tag of the tween, what to fade, to which alpha, in how many seconds, how.
	doTweenAlpha('helloFade', 'hello', 0, 3, 'sineIn')
end

function onTweenCompleted(tag)
	if tag == 'helloFade' then
		removeLuaText('hello')
	end
end

function onUpdate(elapsed)
	if not sway or inGameOver then return end -- the game over screen has no arrows
	-- Arrows 0 to 3 are the opponent's, 4 to 7 are yours.
	for i = 0, 7 do
		local home = i < 4 and _G['defaultOpponentStrumY' .. i] or _G['defaultPlayerStrumY' .. (i - 4)]
		setPropertyFromGroup('strumLineNotes', i, 'y', home + 8 * math.sin(curDecBeat * math.pi / 2 + i))
	end
end
