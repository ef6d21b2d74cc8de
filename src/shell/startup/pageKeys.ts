/*
 * Hands hearPageKeys a starter for each of three shortcut names and passes its result on as the
 * way to stop.
 */
import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { createNoteInWindow } from '../toolbar/jotNote';
import { startTodo } from './legacyEvents';
import { startNote } from './openNotes';

/** Answers how to end it. */
export function followPageKeys(): () => void {
  return hearPageKeys({
    'new-note': startNote,
    'new-todo': startTodo,
    'quick-input': createNoteInWindow,
  });
}
