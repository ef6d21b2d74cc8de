import { PAGE_KEY_EVENT, type PageAction } from '../../../common/pageKeys';
import { startTodo } from './legacyEvents';
import { createAndShowNote } from './openNotes';

const ACTIONS: Partial<Record<PageAction, () => void>> = {
  'new-note': () => void createAndShowNote(),
  'new-todo': startTodo,
};

/** Acts at once on the system-wide keys that are pressed in this window. Answers how to end it. */
export function followPageKeys(): () => void {
  const hear = (event: Event) => {
    const act = event instanceof CustomEvent && ACTIONS[event.detail as PageAction];
    if (!act) return;
    event.preventDefault();
    act();
  };
  addEventListener(PAGE_KEY_EVENT, hear);
  return () => removeEventListener(PAGE_KEY_EVENT, hear);
}
