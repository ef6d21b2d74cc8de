import { currentPageLocation } from '../utils/pageLocation';
import { useStore } from './useStore';

/** How often the user has pressed a key or the pointer in a text or a drawing. */
let touches = 0;

const count = ({ target }: Event) => {
  // What is typed for a place that is still to come has a field of its own.
  if (target instanceof Element && target.matches(':read-write:not([data-early-words]), canvas'))
    touches += 1;
};
for (const type of ['keydown', 'pointerdown']) window.addEventListener(type, count, true);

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
