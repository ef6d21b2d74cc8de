/*
 * Gives tests DAOs on one test database and a `call` that sends a tool through the dispatcher and
 * parses its JSON answer.
 */
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { NoteDAO } from '../../../dao/NoteDAO';
import { SettingDAO } from '../../../dao/SettingDAO';
import { TodoDAO } from '../../../dao/TodoDAO';
import { useTestDatabase } from '../../../dao/testDatabase';
import { dispatchTool } from './dispatcher';
import type { ToolServices } from './types';

/** Lets each test of a file call tools on a real, empty database. */
export function useToolServices() {
  const manager = useTestDatabase();
  const stores = {
    noteDAO: new NoteDAO(manager),
    todoDAO: new TodoDAO(manager),
    settingDAO: new SettingDAO(manager),
  };
  // Rejects, so a tool that asks a model unexpectedly can't pass for one that got an answer.
  const aiService = { chat: () => Promise.reject(new Error('The test did not expect a request to a model')) };

  async function call(
    name: string,
    args: ToolArguments = {},
    more: Partial<ToolServices> = {},
  ): Promise<unknown> {
    // `more` is spread last, so a test can replace even `aiService` for one call.
    return JSON.parse(await dispatchTool(name, args, {}, { ...stores, aiService, appSettings: {}, ...more }));
  }
  return { ...stores, manager, call };
}
