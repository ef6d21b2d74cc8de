import { currentPageLocation } from '../utils/pageLocation';
import { useStore } from './useStore';

/** How often the user has pressed a key or the pointer in a text or a drawing. */
let touches = 0;
/** The text in which the user has typed since their last click or shortcut. */
let written: EventTarget | null = null;

const hear = (event: KeyboardEvent | PointerEvent) => {
  const { target, type, ctrlKey, metaKey, altKey } = event;
  written = type === 'keydown' && !ctrlKey && !metaKey && !altKey ? target : null;
  // What is typed for a place that is still to come has a field of its own.
  if (target instanceof Element && target.matches(':read-write:not([data-early-words]), canvas'))
    touches += 1;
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
