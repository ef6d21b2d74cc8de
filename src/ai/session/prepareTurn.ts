import type { TurnOptions } from '../../../common/types/ai/aiSession';
import type { PageNote } from '../../../common/types/notes/note';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { type ActionDeps, readNotes } from '../actions/actionDeps';
import { currentAppSettings } from '../actions/aiSettings';
import { buildChatContextPackage } from '../context/buildChatContextPackage';
import type { SessionOptions } from './sessionOptions';

/** What goes with a message to the core. Whatever the turn would change waits on a card. */
export async function prepareTurn(screen: SessionOptions, query: string): Promise<TurnOptions> {
  const { scene, requestPrefix, defaultTitle = '新对话', noteId, actionDeps } = screen;
  const context = await buildChatContextPackage({
    readNotes: () => readSavedNotes(actionDeps),
    selectedNoteId: noteId,
    location: screen.getLocation?.(),
    query,
    scene,
  });
  const contextPackage = { ...context, appSettings: currentAppSettings() };
  return { scene, requestPrefix, defaultTitle, requireConfirmation: true, contextPackage };
}

/** A question is often about what was typed a moment ago. One can ask about a note that can't be saved, too. */
async function readSavedNotes(deps?: ActionDeps): Promise<readonly PageNote[]> {
  await flushEditorSaves().catch((error) => console.warn('提问前保存笔记失败:', error));
  return readNotes(deps);
}
