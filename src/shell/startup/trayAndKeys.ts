import type { WindowOrders } from '../../../common/namespaces/genericEvents';
import { findBridge } from '../../api/bridge';
import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { COMMAND_ACTIONS } from './commands';
import { showTodo } from './openTodos';

const HEARERS: Readonly<Record<keyof WindowOrders, (payload: unknown) => unknown>> = {
  'create-new-note': COMMAND_ACTIONS['new-note'],
  'create-new-todo': COMMAND_ACTIONS['new-todo'],
  'quick-input': COMMAND_ACTIONS['quick-input'],
  'open-settings': COMMAND_ACTIONS['open-settings'],
  'todo:focus': (id) => showTodo(id).catch((error) => console.error('聚焦待办失败:', error)),
};

/** Answers how to end it. */
export function followTrayAndKeys(): () => void {
  // Pressed in this window, the keys are heard without the core.
  const endKeys = hearPageKeys(COMMAND_ACTIONS);
  const legacyIpc = findBridge()?.legacyIpc;
  for (const [event, hear] of Object.entries(HEARERS)) {
    legacyIpc?.on(event, (_event, payload) => void hear(payload));
  }
  return () => {
    endKeys();
    // Nobody else in this page hears these.
    for (const event of Object.keys(HEARERS)) legacyIpc?.removeAllListeners(event);
  };
}
