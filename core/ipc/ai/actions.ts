import { changesStoredNote } from '../../../common/chat/storedNotes';
import { errorMessage } from '../../../common/errorMessage';
import type { ActionExecution, StepChunk } from '../../../common/types/ai/actionExecution';
import { getInstance as getLogger } from '../../services/LoggerService';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { saveAllWindows } from '../../utils/windows/saveWindows';
import { toFailure } from '../failures';
import { NOT_READY } from './notReady';
import { Runs } from './Runs';

const TAG = 'AIChatService';

/** Whatever an action has to say while it runs. */
type ActionChunk = StepChunk | { readonly type: string };

/** The changes that wait for the user's consent. */
export function registerActions(services: ServiceTable): void {
  const { channels } = getShell();
  const runs = new Runs();

  channels.handle('ai:execute-pending-action', async (sender, actionId, overrides, fallback) => {
    const { aiChatService } = services;
    if (!aiChatService) return NOT_READY;
    const onChunk = (chunk: ActionChunk) => {
      if (isStep(chunk)) sender.send('ai:action-progress', { actionId, chunk });
    };
    try {
      const execution = await runs.start(sender, actionId, async (abortSignal) => {
        if (fallback && changesStoredNote(fallback)) await saveEditors();
        return aiChatService.executePendingAction(actionId, overrides, fallback, { onChunk, abortSignal });
      });
      getLogger().info(TAG, 'execute-pending-action', summarize(actionId, execution));
      return execution;
    } catch (error) {
      getLogger().error(TAG, 'execute-pending-action failed', error);
      return toFailure(error);
    }
  });
  channels.handle('ai:cancel-pending-action', (sender, actionId) => ({
    success: runs.stop(sender, actionId),
  }));
  channels.handle('ai:consume-pending-action', async (_sender, actionId, fallback) => {
    if (!services.aiChatService) return NOT_READY;
    try {
      if (fallback && changesStoredNote(fallback)) await saveEditors();
      const answer = await services.aiChatService.consumePendingAction(actionId, fallback);
      const { success } = answer;
      const detail = success ? { name: answer.action.name } : { error: answer.error };
      getLogger().info(TAG, 'consume-pending-action', { actionId, success, ...detail });
      return answer;
    } catch (error) {
      getLogger().error(TAG, 'consume-pending-action failed', error);
      return toFailure(error);
    }
  });
}

/** Any window may hold the note, and what is typed there would otherwise be saved over the change. */
async function saveEditors(): Promise<void> {
  try {
    await saveAllWindows(getShell().windows.getAll(), { reason: 'assistant' });
  } catch (error) {
    throw new Error(`笔记有未保存的修改且保存失败，已暂停 AI 修改：${errorMessage(error)}`, { cause: error });
  }
}

/** The model's own text stays here: only the steps of a long piece of work are shown on the card. */
function isStep(chunk: ActionChunk): chunk is StepChunk {
  return typeof chunk.type === 'string' && chunk.type.startsWith('step_');
}

/** Nothing of what the user wrote goes into the log. */
function summarize(actionId: string, { success, action, result, ...rest }: ActionExecution) {
  const noteId = result?.noteId ?? result?.note_id ?? null;
  return { actionId, name: action?.name, success, noteId, ...rest };
}
