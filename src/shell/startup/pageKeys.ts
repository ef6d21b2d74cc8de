import type { PageAction } from '../../../common/pageKeys';
import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { createNoteInWindow } from '../toolbar/jotNote';
import { startTodo } from './legacyEvents';
import { createAndShowNote } from './openNotes';

const ACTIONS: Readonly<Record<PageAction, () => unknown>> = {
  'new-note': () => createAndShowNote(),
  'new-todo': startTodo,
  'quick-input': createNoteInWindow,
};

/** Answers how to end it. */
export function followPageKeys(): () => void {
  return hearPageKeys((action) => {
    void ACTIONS[action]();
    return true;
  });
}
