/*
 * Shows one stored version of a note: its title, its tags as hashtags, then its body. A whiteboard
 * version gets a sentence in place of a picture, while other versions go through the markdown
 * preview. The outer box does the scrolling, so the preview inside it has automatic height and
 * visible overflow; otherwise two scroll areas could be nested.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import type { NoteVersion } from '../../../common/types/notes/noteHistory';
import { MarkdownPreview } from '../../markdown/preview/MarkdownPreview';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { parseTags } from '../../utils/notes/tags';

export function VersionPreview({ version }: { readonly version: NoteVersion }) {
  return (
    <Box sx={{ ...scrollbarSx, flex: 1, minWidth: 0, padding: '20px 28px', overflowY: 'auto' }}>
      <Typography variant="h6" component="h3" sx={{ overflowWrap: 'anywhere' }}>
        {version.title || '未命名笔记'}
      </Typography>
      <Typography variant="caption" component="p" color="textSecondary" sx={{ marginBottom: '14px' }}>
        {parseTags(version.tags)
          .map((tag) => `#${tag}`)
          .join(' ')}
      </Typography>
      {version.note_type === 'whiteboard' ? (
        <Typography color="textSecondary">此版本包含画布内容，恢复后可在白板中查看。</Typography>
      ) : (
        <MarkdownPreview
          content={version.content ?? ''}
          showAudioTranscription={false}
          sx={{ height: 'auto', padding: 0, overflow: 'visible' }}
        />
      )}
    </Box>
  );
}

/**
 * In a flex container the automatic margins centre it along both axes.
 */
export function Spinner() {
  return <CircularProgress size={26} sx={{ margin: 'auto' }} />;
}
