// A song script in the other language, which reaches every object of the game directly.
// The song's own fields need no prefix: camGame, boyfriend, health, curBeat...

// Classes that scripts don't know by themselves.
import flixel.util.FlxSpriteUtil;
import openfl.display.BlendMode;

var lamp:FlxSprite;
var ripples:FlxRuntimeShader;

function onCreatePost() {
	// A lamp behind the singers: three discs on a picture of its own, added to the light that is there.
	lamp = new FlxSprite(450, 60).makeGraphic(500, 500, 0x00000000, true);
	for (radius in [240, 180, 120])
		FlxSpriteUtil.drawCircle(lamp, 250, 250, radius, FlxColor.fromRGB(255, 200, 90, 60));
	lamp.blend = BlendMode.ADD;
	lamp.antialiasing = ClientPrefs.data.antialiasing;
	addBehindGF(lamp);

	// shaders/ripples.frag draws it. Its uniforms are set by their names.
	ripples = game.createRuntimeShader('ripples');
	ripples.setFloat('strength', getModSetting('ripples') * 0.03);
	lamp.shader = ripples;
}

function onUpdate(elapsed:Float) {
	ripples.setFloat('time', Conductor.songPosition / 1000);

	var cheer = getModSetting('cheer');
	if (keyboardJustPressed(cheer.keyboard) || anyGamepadJustPressed(cheer.gamepad)) {
		boyfriend.playAnim('hey', true);
		boyfriend.specialAnim = true; // until it is over, nothing else may interrupt it
	}
}

function onBeatHit() {
	lamp.scale.set(1.15, 1.15);
	FlxTween.tween(lamp.scale, {x: 1, y: 1}, Conductor.crochet / 1000, {ease: FlxEase.quadOut});
}
