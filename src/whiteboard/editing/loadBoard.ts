import { getNoteByIdApi } from '../../api/notes';
import { backgroundBoardSaves, saveQueue } from '../../store/saving/pageSaves';
import type { NoteSource } from '../../store/saving/TextBase';
import type { UnsavedText } from '../../store/saving/UnsavedText';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { expectReadable } from '../scene/expectReadable';
import { loadDrawing } from '../scene/loadDrawing';
import { readScene } from '../scene/storedScene';
import { BoardNote } from './BoardNote';

export interface LoadedBoard {
  readonly drawing: Drawing;
  /** Missing for a note that is no whiteboard. */
  readonly note?: BoardNote;
  /** The drawing is not the note's own, but a newer one whose save has failed. */
  readonly unsaved?: UnsavedText;
}

/** Fails with the text for the banner. */
export async function loadBoard(noteId: number, notes: NoteSource): Promise<LoadedBoard> {
  if (!noteId) {
    console.error('[WhiteboardEditor] noteId 无效');
    throw new Error('笔记 ID 无效');
  }
  const record = await readSettledNote(noteId);
  if (!isWhiteboardNote(record)) return { drawing: await loadDrawing(readScene('')) };

  const unsaved = backgroundBoardSaves.takeBack(noteId);
  const left = unsaved?.latest.getUpdates().content;
  const content = typeof left === 'string' ? left : (record.content ?? '');
  // The note may not name all pictures of an unsaved drawing, so nobody could read these later.
  const drawing = await loadDrawingOrFail(content, { isWhole: unsaved !== undefined });
  return { drawing, note: new BoardNote(record, notes), unsaved };
}

/** The note after the saves that are on their way. */
export async function readSettledNote(noteId: number) {
  await saveQueue.flush().catch(() => undefined); // Whoever can't save tells of it.
  return getNoteByIdApi(noteId);
}

export async function loadDrawingOrFail(
  content: string,
  pictures?: Parameters<typeof loadDrawing>[1],
): Promise<Drawing> {
  try {
    const drawing = await loadDrawing(readScene(content), pictures);
    await expectReadable(drawing);
    return drawing;
  } catch (cause) {
    console.error('[WhiteboardEditor] 解析画布数据失败', cause);
    throw new DamagedScene('画布数据格式错误，无法加载', { cause });
  }
}

export class DamagedScene extends Error {}
