/*
 * Shows the number of words, the reading time or both, as two preferences say, and nothing if both
 * are off. The count comes from a direct subscription to the note's store, so a key press by
 * itself renders nothing here.
 */
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { usePrefsStore } from '../store/usePrefsStore';
import { countWords, readingTime } from './countWords';
import type { NoteEditing } from './note/NoteEditing';

const PAUSE_MS = 180;

/** In the corner of the text: how long it is. */
export function WordCount({ editing }: { readonly editing: NoteEditing }) {
  const showsWords = usePrefsStore((prefs) => prefs.editorShowWordCount);
  const showsTime = usePrefsStore((prefs) => prefs.editorShowReadingTime);
  const isShown = showsWords || showsTime;
  const words = useSettledWordCount(editing, isShown);
  if (!isShown) return null;

  const parts = [showsWords && `${words} 字`, showsTime && `约 ${readingTime(words)} 分钟读完`];
  return (
    <Typography
      variant="caption"
      sx={(theme) => ({
        position: 'absolute',
        right: 20,
        bottom: 10,
        padding: '2px 8px',
        borderRadius: '8px',
        color: 'text.secondary',
        backgroundColor: theme.palette.background.paper,
        opacity: 0.85,
        pointerEvents: 'none',
      })}
    >
      {parts.filter(Boolean).join(' · ')}
    </Typography>
  );
}

/** Counts when the user pauses, not at each key. */
function useSettledWordCount({ store }: NoteEditing, isWanted: boolean): number {
  const [words, setWords] = useState(() => countWords(store.getState().content));
  // Counts at once, as the number may date from before it was wanted. Then each change of content
  // restarts the wait: keys at 0, 100 and 200 ms give one count at 380 ms. Changes of other
  // fields, such as the title, are passed over. The cleanup also drops a waiting count.
  useEffect(() => {
    if (!isWanted) return;
    let timer: ReturnType<typeof setTimeout>;
    const count = () => setWords(countWords(store.getState().content));
    count();
    const stop = store.subscribe((now, before) => {
      if (now.content === before.content) return;
      clearTimeout(timer);
      timer = setTimeout(count, PAUSE_MS);
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [store, isWanted]);
  return words;
}
