import type { CardTarget, PanelName } from '../../common/types/widgets/desktopCard';
import { requireBridge } from '../api/bridge';
import { NOTE_PANELS, type Panel } from '../shell/startup/notePanels';
import { hearPanelKeys } from '../shell/startup/panelKeys';
import { createNoteElsewhere, jotNote } from '../shell/toolbar/jotNote';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { catchWords, keepForNext } from '../ui/latePanel/EarlyWords';
import { passOn } from '../ui/latePanel/passOn';
import { reportResult } from '../ui/notify/notify';
import { joinEndings } from '../utils/joinEndings';
import { hearPageKeys } from '../utils/shortcuts/hearPageKeys';
import { isWhiteboardNote } from '../utils/whiteboards/whiteboardContent';

/**
 * Whatever a key opens in the main window, it opens from a secondary one, too: here where this window has the same, otherwise
 * there. Until the main window has the keyboard, the user types for it here.
 */
export function followMainWindowKeys(): () => void {
  return joinEndings(
    hearPageKeys({
      'new-note': () => createNoteElsewhere((newNoteId) => openInMain({ newNoteId })),
      'new-todo': () => typeInMain((newTodo) => ({ newTodo })),
      'quick-input': jotNote,
    }),
    hearPanelKeys({
      aiCommandCenter: hereOrInMain('aiCommandCenter', () => findNote() !== undefined),
      noteNavigator: hereOrInMain('noteNavigator', () => {
        // The navigator stays here only for a note that isn't a whiteboard; the command centre
        // above takes any note.
        const note = findNote();
        return note !== undefined && !isWhiteboardNote(note);
      }),
      commandPalette: inMain('commandPalette'),
    }),
  );
}

/**
 * Where to open is decided at each call and not once at the start, because the window's note may
 * not be loaded when the keys are registered.
 */
function hereOrInMain(name: keyof typeof NOTE_PANELS, isHere: () => boolean): Panel {
  const own: Panel = NOTE_PANELS[name];
  const other = inMain(name);
  return {
    name,
    isOff: own.isOff,
    isOpen: () => isHere() && own.isOpen(),
    setOpen: (isOpen) => (isHere() ? own : other).setOpen(isOpen),
  };
}

function inMain(name: PanelName): Panel {
  return {
    name,
    // This window can't see the panel over there, so it counts as closed, and setOpen asks for
    // opening whatever it is given.
    isOpen: () => false,
    setOpen: () => void typeInMain((words) => ({ panel: { name, words } })),
  };
}

/** The note of this window, if it shows one. */
function findNote() {
  const { windowType, notes } = useStandaloneStore.getState();
  return windowType === 'note' ? notes[0] : undefined;
}

/**
 * The id is made per call, so the words of two key presses don't mix. Opening is handed on as a
 * function, for passOn to start.
 */
function typeInMain(toTarget: (place: string) => CardTarget): Promise<void> {
  const place = crypto.randomUUID();
  const open = () => openInMain(toTarget(place));
  return catchWords((words) => passOn(words, { place, open, keep: keepForNext }));
}

/**
 * The answer tells passOn whether the main window could be opened; reportResult gets the failure
 * text.
 */
async function openInMain(target: CardTarget): Promise<boolean> {
  return reportResult(await requireBridge().widgets.openInMain(target), '打开主窗口');
}
