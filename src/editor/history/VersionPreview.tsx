import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import type { NoteVersion } from '../../../common/types/notes/noteHistory';
import { MarkdownPreview } from '../../markdown/preview/MarkdownPreview';
import { scrollbarSx } from '../../ui/styles/scrollbars';

export function VersionPreview({ version }: { readonly version: NoteVersion }) {
  return (
    <Box sx={{ ...scrollbarSx, flex: 1, minWidth: 0, padding: '20px 28px', overflowY: 'auto' }}>
      <Typography variant="h6" component="h3" sx={{ marginBottom: '14px', overflowWrap: 'anywhere' }}>
        {version.title || '未命名笔记'}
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

export function Spinner() {
  return <CircularProgress size={26} sx={{ margin: 'auto' }} />;
}
