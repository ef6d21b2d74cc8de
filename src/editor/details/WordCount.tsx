import Typography from '@mui/material/Typography';
import { useMemo } from 'react';
import { usePrefsStore } from '../../store/usePrefsStore';
import type { NoteEditing } from '../note/NoteEditing';
import { useSettledContent } from '../note/useSettledContent';
import { countWords, readingTime } from './countWords';

/** Below the text: how long it is. */
export function WordCount({ editing }: { readonly editing: NoteEditing }) {
  const showsWords = usePrefsStore((prefs) => prefs.editorShowWordCount);
  const showsTime = usePrefsStore((prefs) => prefs.editorShowReadingTime);
  const isShown = showsWords || showsTime;
  const content = useSettledContent(editing);
  const words = useMemo(() => (isShown ? countWords(content) : 0), [isShown, content]);
  if (!isShown) return null;

  const parts = [showsWords && `${words} 字`, showsTime && `约 ${readingTime(words)} 分钟读完`];
  return (
    <Typography
      variant="caption"
      // Lower, the edge of a notice or of the assistant's panel would run through the letters.
      sx={{ alignSelf: 'flex-end', padding: '2px 28px 12px', color: 'text.secondary' }}
    >
      {parts.filter(Boolean).join(' · ')}
    </Typography>
  );
}
