/*
 * Connects the picker to the host that receives the note: an existing note is handed over as it
 * is, a new one is first created in the store.
 */
import { useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { type ChoiceHost, useOneChoice } from '../useOneChoice';

const EMPTY_SCENE = JSON.stringify({
  type: 'excalidraw',
  version: 2,
  elements: [],
  appState: {},
  fileMap: {},
});

/** Hands one note over at a time, an existing or a new one. */
export function usePicking(host: ChoiceHost<PageNote>) {
  const { isBusy, error, hand } = useOneChoice(host, '插入失败，请重试');
  /** A second try must not leave a second note behind. */
  const created = useRef<PageNote>(undefined);

  return {
    isBusy,
    error,
    pick: (note: PageNote) => hand(() => note),
    pickNew: (title: string, isWhiteboard: boolean) =>
      hand(async () => {
        // Set only once creation has succeeded. If the handing over fails after that, the next try
        // reuses this note, even if the query has changed since; if creation itself fails, it
        // stays unset and the next try creates again.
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
  // The store reports failure in its answer, which is turned into an exception here so that no
  // missing note is handed on.
  if (!answer.success) throw new Error(answer.error || '创建失败');
  return answer.data;
}
