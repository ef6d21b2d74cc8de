/*
 * Registers the channels on which pages ask the model for a chat answer, a canvas or the
 * annotation of a note, and the one that stops a run. Chats and canvases run under their sender
 * and a request ID in one shared `Runs`, which hands them an abort signal, so a single cancel
 * channel serves both. Annotations run outside it and can't be stopped from here.
 */
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { requireService, toFailure } from '../failures';
import { NOT_READY } from './notReady';
import { Runs } from './Runs';

/** Single requests to the language model, outside of conversations. */
export function registerGeneration(services: ServiceTable): void {
  const { channels } = getShell();
  const runs = new Runs();

  channels.handle('ai:chat', async (sender, messages, options) => {
    const id = options?.requestId;
    // A second chat with the same sender and ID is refused while the first one runs.
    if (runs.isRunning(sender, id)) return { success: false, error: '请求正在执行' };
    return runs
      .start(sender, id, async (signal) =>
        requireService(services.aiService).chat(messages, { ...options, signal }),
      )
      .catch(toFailure);
  });
  channels.handle('ai:compose-canvas', async (sender, requestId, request) => {
    const { aiChatService } = services;
    if (!aiChatService) return NOT_READY;
    return runs.start(sender, requestId, async (abortSignal) => {
      try {
        return { success: true, data: await aiChatService.composeCanvas({ request, abortSignal }) };
      } catch (error) {
        // Once the signal is aborted, whatever error ended the work is answered as a stop, not as
        // a failure.
        return abortSignal.aborted ? { success: false, error: '已停止生成' } : toFailure(error);
      }
    });
  });
  channels.handle('ai:cancel-chat', (sender, requestId) => {
    runs.stop(sender, requestId);
    return { success: true };
  });
  channels.handle('ai:auto-annotate', async (_sender, note) => {
    try {
      // Without this `await`, a rejection would leave the function past the `catch` below.
      return services.aiChatService ? await services.aiChatService.autoAnnotate(note) : NOT_READY;
    } catch (error) {
      return toFailure(error);
    }
  });
}
