import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { createNoteInWindow } from '../toolbar/jotNote';
import { startTodo } from './legacyEvents';
import { createAndShowNote } from './openNotes';

/** Answers how to end it. */
export function followPageKeys(): () => void {
  return hearPageKeys({
    'new-note': () => createAndShowNote(),
    'new-todo': startTodo,
    'quick-input': createNoteInWindow,
  });
}
