import Box from '@mui/material/Box';
import { alpha, type Theme } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';
import { PREVIEW_MAX } from '../../../common/chat/applyNoteEdits';
import type { NoteEditPreview, TextChange } from '../../../common/types/ai/conversation';
import { notifyFailure } from '../../ui/notify/notify';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { describeUnlinked } from './cardTexts';
import { commonEnds } from './commonEnds';
import { CardLine, ShowAllButton } from './parts/cardParts';

interface EditDiffPreviewProps {
  readonly preview: NoteEditPreview;
  readonly compact?: boolean;
  /** For a preview that may hold only a part: all changes, uncut. */
  readonly readChanges?: () => Promise<readonly TextChange[]>;
}

/** Less is no more than a sentence, and stands on the card anyway. */
const TOLD_LOSS_CHARS = 100;

/** More than these always fill the card's room. */
const FEW_CHANGES = 20;

/** What an edit takes out of a note and what it puts in. */
export function EditDiffPreview({ preview, compact, readChanges }: EditDiffPreviewProps) {
  const [whole, setWhole] = useState<readonly TextChange[]>();
  const { lostChars = 0 } = preview;
  const changes = whole ?? preview.changes;
  if (!changes?.length) return null;
  const unlisted = (preview.total ?? 0) - preview.changes.length;
  const showAll = () => readChanges?.().then(setWhole, (error) => notifyFailure(error, '无法显示全部修改'));
  return (
    <>
      {preview.mode === 'rewrite' && (
        <CardLine>{`整篇改写，约 ${preview.changedLines} 行有变化，下面是改动的部分`}</CardLine>
      )}
      {lostChars >= TOLD_LOSS_CHARS && <CardLine tone="warning">{`删去 ${lostChars} 字`}</CardLine>}
      <CardLine tone="warning">{describeUnlinked(preview.unlinked)}</CardLine>
      <Box sx={[listSx, changes.length > FEW_CHANGES && lazySx]} style={{ maxHeight: compact ? 240 : 340 }}>
        {changes.map((change, index) => (
          <Change key={index} {...change} />
        ))}
      </Box>
      {!whole && readChanges && (unlisted > 0 || preview.changes.some(isCut)) && (
        <ShowAllButton onClick={showAll}>
          {unlisted > 0 ? `还有 ${unlisted} 处修改，全部显示` : '显示全文'}
        </ShowAllButton>
      )}
    </>
  );
}

function isCut({ before, after }: TextChange): boolean {
  return Math.max(before.length, after.length) > PREVIEW_MAX;
}

function Change({ contextBefore, before, after, contextAfter }: TextChange) {
  const lead = contextBefore?.split('\n').at(-1)?.trim();
  const trail = contextAfter?.split('\n')[0]?.trim();
  return (
    <div>
      {lead && <small>{`…${lead}`}</small>}
      {before && (
        <div className="removed">
          <b>−</b>
          <del>{markDifference(before, after)}</del>
        </div>
      )}
      {after && (
        <div className="added">
          <b>+</b>
          <ins>{markDifference(after, before)}</ins>
        </div>
      )}
      {trail && <small>{`${trail}…`}</small>}
    </div>
  );
}

/** In a long text that is otherwise the same, a single changed digit is easily missed. */
function markDifference(text: string, other: string): ReactNode {
  const [head, tail] = commonEnds(text, other);
  if (head + tail <= Math.min(text.length, other.length) / 2) return text;
  const end = text.length - tail;
  return (
    <>
      {text.slice(0, head)}
      <mark>{text.slice(head, end)}</mark>
      {text.slice(end)}
    </>
  );
}

/** One style for all changes: a rewrite may have thousands. */
const listSx = ({ palette, custom }: Theme) => {
  const tinted = (color: string) => ({
    backgroundColor: alpha(color, 0.1),
    '& b': { color },
    '& mark': { backgroundColor: alpha(color, 0.22) },
  });
  return {
    ...thinScrollbarSx,
    scrollbarGutter: 'auto',
    display: 'flex',
    flexDirection: 'column',
    gap: '6px',
    overflowY: 'auto',
    fontSize: '12.5px',
    whiteSpace: 'pre-wrap',
    '& > div': {
      flexShrink: 0,
      overflow: 'hidden',
      borderRadius: '8px',
      backgroundColor: custom.surface.inset,
    },
    '& > div > *': { display: 'flex', gap: '6px', padding: '3px 8px' },
    '& small': { fontSize: '12px', color: palette.text.secondary },
    '& b': { flex: '0 0 9px' },
    '& .removed': { ...tinted(palette.error.main), color: palette.text.secondary },
    '& .added': tinted(palette.success.main),
    '& ins': { textDecoration: 'none' },
    '& mark': { borderRadius: '3px', color: 'inherit' },
  } as const;
};

/** Their heights are guessed until they are seen. In a list that has room left, the card would grow then, and its buttons move. */
const lazySx = { '& > div': { contentVisibility: 'auto', containIntrinsicHeight: 'auto 90px' } } as const;
