import type { PluginRequest } from './messages';

const DIALOG_ACTIONS = new Set(['pickFile', 'pickDirectory', 'writeFile']);

/** Whether the answer waits for the user, who may take their time. */
export function waitsForDialog({ scope, action }: Pick<PluginRequest, 'scope' | 'action'>): boolean {
  return scope === 'filesystem' && DIALOG_ACTIONS.has(action);
}
