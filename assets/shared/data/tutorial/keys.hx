// Names the player's keys below the arrows, each until its arrow was sung twice.
import backend.InputFormatter;
import flixel.text.FlxText;
import flixel.text.FlxTextBorderStyle;
import flixel.util.FlxSpriteUtil;

var labels = [];
var sung = [0, 0, 0, 0];

function onCountdownStarted() {
	var pad = controls.controllerMode;
	var bindings = pad ? ClientPrefs.gamepadBinds : ClientPrefs.keyBinds;
	var actions = ['note_left', 'note_down', 'note_up', 'note_right'];
	for (lane in 0...4) {
		var codes = [for (code in bindings.get(actions[lane])) if (code >= 0) code];
		var names = [for (code in codes) pad ? InputFormatter.getGamepadName(code) : InputFormatter.getKeyName(code)];
		var arrow = playerStrums.members[lane];
		var label = new FlxText(arrow.x - 10, 0, arrow.width + 20, names.join('\nor\n'));
		label.setFormat(Paths.font('vcr.ttf'), 22, FlxColor.WHITE, 'center', FlxTextBorderStyle.OUTLINE, FlxColor.BLACK);
		label.y = arrow.downScroll ? arrow.y - label.height - 10 : arrow.y + arrow.height + 10;
		labels.push(label);
	}

	// Whoever stands behind them, they stay readable; the arrows pass before them.
	var height = 0.0;
	for (label in labels) height = Math.max(height, label.height);
	var first = playerStrums.members[0];
	var last = playerStrums.members[3];
	var plate = new FlxSprite(first.x - 6, first.downScroll ? first.y - height - 16 : labels[0].y - 6);
	plate.makeGraphic(Std.int(last.x + last.width - first.x + 12), Std.int(height + 12), FlxColor.TRANSPARENT);
	FlxSpriteUtil.drawRoundRect(plate, 0, 0, plate.width, plate.height, 36, 36, 0xFF2B1238);
	plate.alpha = 0.85;
	labels.unshift(plate);
	for (part in labels) {
		part.cameras = [camHUD];
		insert(members.indexOf(noteGroup), part);
	}
}

function goodNoteHit(note) {
	if (++sung[note.noteData] != 2) return;
	FlxTween.tween(labels[note.noteData + 1], {alpha: 0}, 1);
	for (count in sung) if (count < 2) return;
	FlxTween.tween(labels[0], {alpha: 0}, 1);
}
