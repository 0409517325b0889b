/*
 * Gives two classes their dotted names, the charting state and the group of its AttachedFlxText
 * labels, and lists the state's fields, methods and statics by name. The list isn't complete:
 * helpers such as beginOf, moveOf, letGo and restore, and fields such as shown, next and latest,
 * are used by the editor without standing here. A member renamed elsewhere keeps its old name in
 * the list until that is changed, too.
 */
#include "states/editors/ChartingState.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "objects/AttachedText.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/editors/AttachedFlxText.hpp"

// The element type is part of the dotted name, while the base is the plain FlxTypedGroup; the
// empty body lists no members of its own.
CLASS(GroupFor<states::editors::AttachedFlxText>, "flixel.group.FlxTypedGroup<states.editors.AttachedFlxText>",
      FlxTypedGroup) {}

CLASS(states::editors::ChartingState, "states.editors.ChartingState", backend::MusicBeatState) {
    // Fields. Besides widgets these hold working state: undos and redos are whole charts as JSON
    // text, notesCopied is what copySection took along.
    MEMBERS(ignoreWarnings, curNoteTypes, undos, redos, eventStuff, _file, UI_box, bpmTxt, camPos, strumLine, quant,
            strumLineNotes, CAM_OFFSET, dummyArrow, curRenderedSustains, curRenderedNotes, curRenderedNoteType,
            nextRenderedSustains, nextRenderedNotes, gridBG, nextGridBG, curEventSelected, _song, curSelectedNote,
            playbackSpeed, vocals, opponentVocals, leftIcon, rightIcon, value1InputText, value2InputText,
            currentSongName, zoomTxt, zoomList, curZoom, blockPressWhileTypingOn, blockPressWhileTypingOnStepper,
            blockPressWhileScrolling, waveformSprite, gridLayer, quantizations, text, mouseQuant, check_mute_inst,
            check_mute_vocals, check_mute_vocals_opponent, check_vortex, check_warnings, playSoundBf, playSoundDad,
            UI_songTitle, stageDropDown, sliderRate, stepperBeats, check_mustHitSection, check_gfSection,
            check_changeBPM, stepperSectionBPM, check_altAnim, sectionToCopy, notesCopied, stepperSusLength,
            strumTimeInputText, noteTypeDropDown, currentType, eventDropDown, descText, selectedEventText, metronome,
            mouseScrollingQuant, metronomeStepper, metronomeOffsetStepper, disableAutoScrolling, instVolume,
            voicesVolume, voicesOppVolume, gameOverCharacterInputText, gameOverSoundInputText, gameOverLoopInputText,
            gameOverEndInputText, noteSkinInputText, noteSplashesInputText, playtesting, playtestingTime,
            playtestingOnComplete, lastConductorPos, colorSine, lastSecBeats, lastSecBeatsNext, columns,
            waveformPrinted, wavData, lastWaveformHeight, characterData, characterFailed, missingText,
            missingTextTimer);
    // Methods. Of the drawing, updateGrid, setupNoteData and setupSusNote are listed, but not
    // showNote, showEvent and showNext, which link them.
    MEMBERS(addSongUI, addSectionUI, addNoteUI, addEventsUI, addChartingUI, addDataUI, updateJsonData,
            loadCharacterFile, loadSong, generateSong, loadJson, clearSong, clearEvents, saveLevel, saveEvents,
            autosaveSong, pauseAndSetVocalsTime, undo, redo, getStrumTime, getYfromStrum, getYfromStrumNotes,
            getSectionBeats, sectionStartTime, recalculateSteps, updateZoom, strumLineUpdateY, reloadGridLayer,
            updateHeads, setAllLabelsOffset, updateGrid, setupNoteData, setupSusNote, addNote, deleteNote, selectNote,
            doANoteThing, changeNoteSustain, getNotes, sortByTime, updateWaveform, waveformData, addSection,
            changeSection, resetSection, updateSectionUI, changeEventSelected, getEventName, updateNoteUI, getEvent,
            update, create, destroy, closeSubState);
    MEMBERS(onSaveComplete, onSaveCancel, onSaveError);
    // These belong to the class and not to one editor, so curSec is still there when openAnew has
    // the state started over.
    STATICS(noteTypeList, GRID_SIZE, curSec, lastSong, quantization, curQuant, vortex);
}
