import { useEffect, useState } from 'react';
import { clamp } from '../../utils/clamp';
import type { NoteEditing } from './NoteEditing';

const PAUSE_MS = { least: 180, most: 1000 } as const;
/** The least pause also lies between two keys, and going through a long text there makes the typing lag. */
const CHARACTERS_PER_MS = 150;

/** The text as it was when the user last paused, for what is too much work for each key. Another note's comes at once. */
export function useSettledContent({ store }: NoteEditing): string {
  const [content, setContent] = useState(() => store.getState().content);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const take = () => setContent(store.getState().content);
    take();
    const stop = store.subscribe((now, before) => {
      if (now.content === before.content) return;
      clearTimeout(timer);
      const pause = clamp(now.content.length / CHARACTERS_PER_MS, PAUSE_MS.least, PAUSE_MS.most);
      if (now.noteId === before.noteId) timer = setTimeout(take, pause);
      else take();
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [store]);
  return content;
}
