/*
 * Shows the selected note below its banner, or a hint when there is none to show. The note is
 * looked up in the store by id, so restoring or deleting it there brings the hint back without the
 * selection being cleared. The banner keeps its place while the text scrolls.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { Suspense } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { LazyMarkdownPreview } from '../../markdown/preview/LazyMarkdownPreview';
import { useStore } from '../../store/useStore';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { TrashBanner } from './TrashBanner';
import { TrashPlaceholder } from './TrashPlaceholder';
import { trashNoteTitle } from './trashNoteTitle';

/** The note that is chosen in the trash: to be read, restored or deleted for good. */
export function TrashNotePreview() {
  // Gives undefined both when nothing is selected and when the id is no longer in the trash.
  const note = useStore(({ trashNotes, selectedTrashNoteId }) =>
    trashNotes.find(({ id }) => id === selectedTrashNoteId),
  );
  if (!note) {
    return <TrashPlaceholder title="回收站">选择一篇笔记查看内容，可以恢复或永久删除</TrashPlaceholder>;
  }
  return (
    <Box sx={{ height: '100%', display: 'flex', flexDirection: 'column' }}>
      <TrashBanner note={note} />
      {/* A key of its own, so that another note starts at its top. */}
      <Box key={note.id} sx={[scrollbarSx, { flex: 1, minHeight: 0, overflowY: 'auto' }]}>
        <TrashedText note={note} />
      </Box>
    </Box>
  );
}

/**
 * A whiteboard gets a sentence in place of its drawing. Content of nothing but white space, such
 * as ' \n', is shown as '（空笔记）'; other content goes to the preview untrimmed. Suspense has no
 * fallback, so title and tags are there while the body still loads.
 */
function TrashedText({ note }: { readonly note: PageNote }) {
  return (
    <Box sx={{ maxWidth: '820px', margin: '0 auto', padding: '28px 32px 64px', opacity: 0.92 }}>
      <Typography
        component="h1"
        sx={{ fontSize: '1.7rem', fontWeight: 700, lineHeight: 1.35, overflowWrap: 'anywhere' }}
      >
        {trashNoteTitle(note)}
      </Typography>
      {note.tags.length > 0 && (
        <Typography variant="body2" sx={{ marginTop: '8px', color: 'text.secondary' }}>
          {note.tags.map((tag) => `#${tag}`).join('  ')}
        </Typography>
      )}
      <Box sx={{ marginTop: '20px' }}>
        {note.note_type === 'whiteboard' ? (
          <Typography color="textSecondary">这是一张画布，恢复后可以查看和编辑。</Typography>
        ) : (
          <Suspense>
            <LazyMarkdownPreview
              content={note.content?.trim() ? note.content : '（空笔记）'}
              showAudioTranscription={false}
              sx={{ padding: 0, backgroundColor: 'transparent' }}
            />
          </Suspense>
        )}
      </Box>
    </Box>
  );
}
