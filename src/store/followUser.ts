import { currentPageLocation } from '../utils/pageLocation';
import { pause } from '../utils/time/pause';
import { useStore } from './useStore';

/** Who has typed nothing for so long has paused. */
const PAUSE_MS = 2000;

/** How often the user has pressed a key or the pointer in a text or a drawing. */
let touches = 0;
/** The text in which the user has typed since their last click or shortcut. */
let written: EventTarget | null = null;
let typedAt = Number.NEGATIVE_INFINITY;

const hear = (event: KeyboardEvent | PointerEvent) => {
  const { target, type, ctrlKey, metaKey, altKey } = event;
  const isWord = type === 'keydown' && !ctrlKey && !metaKey && !altKey && !isChoice(event);
  written = isWord ? target : null;
  // What is typed for a place that is still to come has a field of its own.
  if (!(target instanceof Element && target.matches(':read-write:not([data-early-words]), canvas'))) return;
  touches += 1;
  if (type === 'keydown') typedAt = performance.now();
};
for (const type of ['keydown', 'pointerdown'] as const) window.addEventListener(type, hear, true);

/**
 * For whatever comes late, such as a new note, an import or a clip. Called when the user asks for that, it answers how to find
 * out whether they have gone on elsewhere meanwhile: then it must not take the place of what they write or look at.
 */
export function followUser(): () => boolean {
  const readPlace = () => {
    const { view, noteId } = currentPageLocation(useStore.getState());
    return `${view} ${noteId} ${touches}`;
  };
  const before = readPlace();
  return () => readPlace() !== before;
}

/** For what comes unasked, such as a note that a plugin shows. */
export function isUserWriting(): boolean {
  const { activeElement } = document;
  return activeElement === written && activeElement?.matches(':read-write') === true;
}

/** For a question that comes by itself: the letters would go into it, and Enter could answer it. */
export async function untilUserPauses(pauseMs = PAUSE_MS): Promise<void> {
  const restOfPause = () => typedAt + pauseMs - performance.now();
  while (restOfPause() > 0) await pause(restOfPause());
}

/** Whoever chooses what a list offers, as in the command palette, has given an order and waits for what it opens. */
function isChoice(event: KeyboardEvent | PointerEvent): boolean {
  const { target } = event;
  const isEnter = 'key' in event && event.key === 'Enter';
  return isEnter && target instanceof Element && target.matches('[role="combobox"]');
}
