import Box from '@mui/material/Box';
import { alpha, type Theme } from '@mui/material/styles';
import type { NoteEditPreview, TextChange } from '../../../common/types/ai/conversation';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { CardLine } from './parts/cardParts';

interface EditDiffPreviewProps {
  readonly preview: NoteEditPreview;
  readonly compact?: boolean;
}

/** What an edit takes out of a note and what it puts in. */
export function EditDiffPreview({ preview, compact }: EditDiffPreviewProps) {
  const { changes } = preview;
  if (!changes?.length) return null;
  const unlisted = preview.mode === 'rewrite' ? 0 : preview.total - changes.length;
  return (
    <Box sx={listSx} style={{ maxHeight: compact ? 240 : 340 }}>
      {preview.mode === 'rewrite' && (
        <CardLine>{`整篇改写，约 ${preview.changedLines} 行有变化，下面是改动的部分`}</CardLine>
      )}
      {changes.map((change, index) => (
        <Change key={index} {...change} />
      ))}
      {unlisted > 0 && <CardLine>{`还有 ${unlisted} 处修改`}</CardLine>}
    </Box>
  );
}

function Change({ contextBefore, before, after, contextAfter }: TextChange) {
  const lead = contextBefore?.split('\n').at(-1)?.trim();
  const trail = contextAfter?.split('\n')[0]?.trim();
  return (
    <Box sx={changeSx}>
      {lead && <small>{`…${lead}`}</small>}
      {before && (
        <div className="removed">
          <b>−</b>
          <del>{before}</del>
        </div>
      )}
      {after && (
        <div className="added">
          <b>+</b>
          <ins>{after}</ins>
        </div>
      )}
      {trail && <small>{`${trail}…`}</small>}
    </Box>
  );
}

const listSx = {
  ...thinScrollbarSx,
  scrollbarGutter: 'auto',
  display: 'flex',
  flexDirection: 'column',
  gap: '6px',
  overflowY: 'auto',
} as const;

const changeSx = ({ palette, custom }: Theme) => {
  const tinted = (color: string) => ({ backgroundColor: alpha(color, 0.1), '& b': { color } });
  return {
    flexShrink: 0,
    overflow: 'hidden',
    borderRadius: '8px',
    backgroundColor: custom.surface.inset,
    fontSize: '12.5px',
    whiteSpace: 'pre-wrap',
    '& > *': { display: 'flex', gap: '6px', padding: '3px 8px' },
    '& small': { fontSize: '12px', color: palette.text.secondary },
    '& b': { flex: '0 0 9px' },
    '& .removed': { ...tinted(palette.error.main), color: palette.text.secondary },
    '& .added': tinted(palette.success.main),
    '& ins': { textDecoration: 'none' },
  };
};
