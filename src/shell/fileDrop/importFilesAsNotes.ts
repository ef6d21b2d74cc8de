import { errorMessage } from '../../../common/errorMessage';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { showNoteInList } from '../../store/showNoteInList';
import { useStore } from '../../store/useStore';
import { readNoteFile } from './readNoteFile';

/**
 * Takes the files out of the line, also those that join it meanwhile, and makes a note of each. It shows the last unless
 * the user has gone on elsewhere by then. A file that fails or loses something is named in the answer, and the others go on.
 */
export async function importFilesAsNotes(line: File[], hasGoneOn: () => boolean): Promise<LongWorkEnding> {
  await flushEditorSaves();
  const ids: number[] = [];
  const problems: string[] = [];
  for (let file = line.shift(); file; file = line.shift()) {
    try {
      const { id, leftOut } = await createNoteOf(file);
      ids.push(id);
      if (leftOut) problems.push(`${file.name}：${leftOut}`);
    } catch (error) {
      problems.push(`${file.name}：${errorMessage(error)}`);
    }
  }

  const lastId = ids.at(-1);
  if (lastId !== undefined && !hasGoneOn()) showNoteInList(lastId);
  return {
    severity: problems.length > 0 ? 'warning' : 'success',
    message: [`已打开 ${ids.length} 个文件并保存为笔记`, ...problems].join('；'),
  };
}

async function createNoteOf(file: File): Promise<{ readonly id: number; readonly leftOut?: string }> {
  const { note, leftOut } = await readNoteFile(file);
  const answer = await useStore.getState().createNote({ ...note, selectAfterCreate: false });
  if (!answer.success) throw new Error(answer.error || '保存失败');
  return { id: answer.data.id, leftOut };
}
