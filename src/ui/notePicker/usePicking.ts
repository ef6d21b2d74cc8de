import { useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';

const EMPTY_SCENE = JSON.stringify({
  type: 'excalidraw',
  version: 2,
  elements: [],
  appState: {},
  fileMap: {},
});

export interface PickingHandlers {
  /** What it throws is shown in the dialog, which then stays open. */
  readonly onSelect: (note: PageNote) => unknown;
  readonly onClose: () => void;
}

/** Hands one note over at a time, an existing or a new one. */
export function usePicking({ onSelect, onClose }: PickingHandlers) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  const isRunning = useRef(false);
  /** A second try must not leave a second note behind. */
  const created = useRef<PageNote>(undefined);

  const run = async (getNote: () => PageNote | Promise<PageNote>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    setError('');
    try {
      await onSelect(await getNote());
      onClose();
    } catch (cause) {
      setError(errorMessage(cause) || '插入失败，请重试');
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };

  return {
    isBusy,
    error,
    pick: (note: PageNote) => run(() => note),
    pickNew: (title: string, isWhiteboard: boolean) =>
      run(async () => {
        created.current ??= await createNote(title, isWhiteboard);
        return created.current;
      }),
  };
}

async function createNote(title: string, isWhiteboard: boolean): Promise<PageNote> {
  const answer = await useStore.getState().createNote({
    title: title.trim() || (isWhiteboard ? '局部画布' : '未命名'),
    note_type: isWhiteboard ? 'whiteboard' : 'markdown',
    content: isWhiteboard ? EMPTY_SCENE : '',
    selectAfterCreate: false,
  });
  if (!answer.success) throw new Error(answer.error || '创建失败');
  return answer.data;
}
