import { findBridge } from '../../api/bridge';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { jotNote } from '../toolbar/jotNote';
import { openView } from '../views';
import { createAndShowNote } from './openNotes';
import { showTodo, startTodo } from './openTodos';

/** What the tray, the system-wide keys and the reminders ask for. */
const HEARERS: Readonly<Record<string, (payload: unknown) => void>> = {
  'create-new-note': () => void createAndShowNote(),
  'create-new-todo': startTodo,
  'quick-input': () => void jotNote(),
  'open-settings': () => afterDialogs(() => openView('settings')),
  'todo:focus': (id) => {
    showTodo(id).catch((error) => console.error('聚焦待办失败:', error));
  },
};

/** Answers how to end it. */
export function followTrayAndKeys(): () => void {
  // Pressed in this window, the keys are heard without the core.
  const endKeys = hearPageKeys({
    'new-note': createAndShowNote,
    'new-todo': startTodo,
    'quick-input': jotNote,
  });
  const legacyIpc = findBridge()?.legacyIpc;
  for (const [event, hear] of Object.entries(HEARERS)) {
    legacyIpc?.on(event, (_event, payload) => hear(payload));
  }
  return () => {
    endKeys();
    // Nobody else in this page hears these.
    for (const event of Object.keys(HEARERS)) legacyIpc?.removeAllListeners(event);
  };
}
