/*
 * Chooses what the hover card shows below its header: a remark, a whiteboard picture, or the first
 * lines of the note or of one section. Text is cut into lines, and each is styled by itself,
 * without a full markdown rendering.
 */
import Box from '@mui/material/Box';
import { useState } from 'react';
import { toPageAddress } from '../../../../common/addresses';
import { ellipsisSx } from '../../../ui/styles/ellipsisSx';
import { stripMarkdownToPreviewText } from '../../../utils/previews/previewText';
import { whiteboardPreviewUrl } from '../../../utils/whiteboards/whiteboardPreviewUrl';
import { notePreviewExcerpt, readHeading } from '../previewLines';
import type { HoveredLink } from './LinkHover';

const MOST_LINES = 18;

type HoverCardBodyProps = Pick<HoveredLink, 'note' | 'section' | 'isTrashed'>;

export function HoverCardBody({ note, section, isTrashed }: HoverCardBodyProps) {
  // Has to come before the check for a missing note: a trashed link arrives without a note too,
  // and would be announced as one to be created.
  if (isTrashed) return <Remark text="笔记在回收站里 · 点击此双链可恢复" />;
  if (!note) return <Remark text="笔记不存在 · 点击此双链将创建" />;
  if (note.note_type === 'whiteboard') return <WhiteboardPicture address={whiteboardPreviewUrl(note)} />;
  const preview = notePreviewExcerpt(note.content, section).trim();
  if (!preview) return <Remark text="（空内容）" />;
  // The limit of split drops the lines after the 18th; blank ones count as well.
  return preview.split('\n', MOST_LINES).map((line, index) => <Line key={index} line={line} />);
}

function Line({ line }: { readonly line: string }) {
  if (!line.trim()) return <Box sx={{ height: 6 }} />;
  const text = stripMarkdownToPreviewText(line);
  // Such as the line below the head of a table.
  if (!text) return null;
  // Read from the raw line, since the stripped text no longer shows the heading marks. Levels 1
  // and 2 get 13.5px, deeper ones are only bold.
  const heading = readHeading(line);
  const look = heading
    ? { fontWeight: 700, fontSize: heading.level <= 2 ? '13.5px' : undefined }
    : { color: 'text.secondary' };
  return <Box sx={{ ...ellipsisSx, ...look }}>{text}</Box>;
}

function WhiteboardPicture({ address }: { readonly address: string }) {
  // Keeps the address that failed instead of a flag, so another address is tried afresh.
  const [failedAddress, setFailedAddress] = useState('');
  if (!address || address === failedAddress) return <Remark text="白板内容暂时无法预览" />;
  return (
    <Box
      component="img"
      alt="白板缩略预览"
      src={toPageAddress(address)}
      onError={() => setFailedAddress(address)}
      sx={{ display: 'block', width: '100%', maxHeight: 162, objectFit: 'cover', borderRadius: '6px' }}
    />
  );
}

function Remark({ text }: { readonly text: string }) {
  return <Box sx={{ fontStyle: 'italic', color: 'text.secondary' }}>{text}</Box>;
}
