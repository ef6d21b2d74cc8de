import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isMac } from '../../store/main/isMac';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useBriefValue } from '../../utils/hooks/useBriefValue';
import { ExternalFileEditing } from './ExternalFileEditing';
import { isDirty } from './fileState';
import { displayName } from './labels';
import { copyText } from './textActions';

const COPIED_MS = 1400;
/** How often the file is looked at for what other programs have written. */
const LOOK_MS = 2000;

/** Reads the file, and ties it to the window: to its title, its keys and its closing. */
export function useExternalFile(path: string): ExternalFileEditing {
  const [editing] = useState(
    () =>
      new ExternalFileEditing(
        path,
        usePrefsStore.getState().externalFileMode === 'edit' ? 'edit' : 'preview',
      ),
  );
  const title = useStore(
    editing.store,
    (state) => `${isDirty(state) ? '• ' : ''}${displayName(path, state.file)}`,
  );

  useEffect(() => void editing.load(), [editing]);
  useEffect(() => registerEditorFlush((options) => editing.flush(options)), [editing]);
  useEffect(() => followKeys(editing), [editing]);
  useEffect(() => followFile(editing), [editing]);
  useEffect(() => {
    document.title = title;
  }, [title]);
  return editing;
}

/** Copies the whole text, and tells for a moment that it has. */
export function useCopyAll(editing: ExternalFileEditing): readonly [isCopied: boolean, copyAll: () => void] {
  const [copiedAt, setCopiedAt] = useBriefValue<number>(COPIED_MS);

  const copyAll = async () => {
    if (await copyText(editing.state.editorText)) setCopiedAt(Date.now());
  };
  return [copiedAt !== null, copyAll];
}

function followFile(editing: ExternalFileEditing): () => void {
  const look = () => {
    // A core that is ending answers nothing.
    if (!document.hidden) editing.catchUp().catch((error) => console.warn('查看文件是否已变化失败:', error));
  };
  const timer = setInterval(look, LOOK_MS);
  window.addEventListener('focus', look);
  return () => {
    clearInterval(timer);
    window.removeEventListener('focus', look);
  };
}

/** In the capture phase, because the drawing component has its own use for these keys. */
function followKeys(editing: ExternalFileEditing): () => void {
  const press = (event: KeyboardEvent) => {
    if (!(isMac ? event.metaKey : event.ctrlKey) || event.altKey) return;
    const key = event.key.toLowerCase();
    if (key === 's') void editing.saveExternalFile();
    else if (key === 'e' && !event.shiftKey)
      void editing.setMode(editing.state.mode === 'edit' ? 'preview' : 'edit');
    else return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('keydown', press, true);
  return () => window.removeEventListener('keydown', press, true);
}
