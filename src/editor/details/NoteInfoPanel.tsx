/*
 * Shows the facts of a note as rows: title and length, creation and change times, the source of a
 * clip, and its tags. The values come in as props, while the two rows that act do so on their own:
 * one opens the form for the creation time, the other hands the source address to the system.
 * Editing tags is left to the caller, which gets the clicked button as an anchor.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Link from '@mui/material/Link';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { zhCN } from 'date-fns/locale/zh-CN';
import { useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { NoteType, PageNote } from '../../../common/types/notes/note';
import { requireBridge } from '../../api/bridge';
import { CloseIcon } from '../../icons/controlIcons';
import { EditIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { notifyFailure } from '../../ui/notify/notify';
import { formatRelativeTime, parseStoredTime } from '../../utils/time/storedTimes';
import { CreationTimeForm } from './CreationTimeForm';
import { readingTime } from './countWords';
import { OutwardIcon } from './detailsIcons';
import { InfoRow } from './InfoRow';
import { type ClipSource, clipSourceOf, formatFullDateTime } from './noteInfo';

interface NoteInfoPanelProps {
  readonly note: PageNote;
  readonly noteType: NoteType;
  readonly wordCount: number;
  readonly tags: readonly string[];
  /**
   * Null or absent means the time of the last change is taken from the note's record instead.
   */
  readonly lastSaved?: string | null;
  /**
   * Without it, the tag row has no edit button.
   */
  readonly onEditTags?: (anchor: HTMLElement) => void;
  readonly onClose: () => void;
}

/**
 * Tags beyond the tenth are left out without a hint, which keeps the panel short.
 */
const MOST_TAGS = 10;

/** What a note is, how long, from when and from where. */
export function NoteInfoPanel({
  note,
  noteType,
  wordCount,
  tags,
  lastSaved,
  onEditTags,
  onClose,
}: NoteInfoPanelProps) {
  // Undefined for a note that wasn't clipped. It decides both the word in the caption and whether
  // there is a source row.
  const source = clipSourceOf(note);
  const modified = lastSaved ?? note.updated_at;
  const length = `${wordCount} 字 · 约 ${readingTime(wordCount)} 分钟读完`;

  // A whiteboard shows its kind alone, as a count of words says nothing about a canvas. The title
  // is put in one line, and a missing or blank result falls back to a placeholder.
  return (
    <Box sx={{ padding: '14px 12px 10px 16px' }}>
      <Box sx={{ display: 'flex', gap: '8px', marginBottom: '8px' }}>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography noWrap component="h2" sx={{ fontSize: '14.5px', fontWeight: 700 }}>
            {inOneLine(note.title ?? '') || '未命名'}
          </Typography>
          <Typography variant="caption" color="textSecondary">
            {noteType === 'whiteboard' ? '画布' : `${source ? '剪藏' : '笔记'} · ${length}`}
          </Typography>
        </Box>
        <CompactIconButton title="关闭详情" size="sm" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <CreationRow note={note} />
      <InfoRow label="修改">
        <Tooltip describeChild title={formatFullDateTime(parseStoredTime(modified))}>
          <span>{formatRelativeTime(modified, { locale: zhCN, unknownText: '未知' })}</span>
        </Tooltip>
      </InfoRow>
      {source && <SourceRow source={source} />}
      <InfoRow label="标签" action={onEditTags && <EditButton title="编辑标签" onClick={onEditTags} />}>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px', paddingY: '4px', color: 'text.secondary' }}>
          {tags.length === 0 && '没有标签'}
          {tags.slice(0, MOST_TAGS).map((tag) => (
            <Chip key={tag} size="small" label={`#${inOneLine(tag)}`} />
          ))}
        </Box>
      </InfoRow>
    </Box>
  );
}

function CreationRow({ note }: { readonly note: PageNote }) {
  const [isEditing, setIsEditing] = useState(false);
  // This may be missing when the stored time can't be read; the form then starts from the present
  // moment.
  const created = parseStoredTime(note.created_at);
  // The form is mounted just while editing, so opening it again starts from the note's current
  // time and drops input that was cancelled.
  return (
    <>
      <InfoRow label="创建" action={<EditButton title="修改创建时间" onClick={() => setIsEditing(true)} />}>
        {formatFullDateTime(created)}
      </InfoRow>
      {isEditing && (
        <CreationTimeForm
          noteId={note.id}
          created={created ?? new Date()}
          onClose={() => setIsEditing(false)}
        />
      )}
    </>
  );
}

function SourceRow({ source: { url, site } }: { readonly source: ClipSource }) {
  const open = async () => {
    try {
      const answer = await requireBridge().system.openExternal(url);
      // A refusal comes back as an answer and not as an exception. Throwing it here sends it
      // through the same notice as a bridge that fails outright.
      if (!answer.success) throw new Error(answer.error);
    } catch (error) {
      notifyFailure(error, '打开失败');
    }
  };
  return (
    <InfoRow label="来源">
      <Link
        component="button"
        underline="hover"
        onClick={open}
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: '4px',
          maxWidth: '100%',
          font: 'inherit',
        }}
      >
        <Typography noWrap component="span" variant="inherit">
          {site}
        </Typography>
        <OutwardIcon sx={{ fontSize: 13 }} />
      </Link>
    </InfoRow>
  );
}

function EditButton({
  title,
  onClick,
}: {
  readonly title: string;
  /**
   * Receives the button itself, so that a popover can be attached to it; a caller may ignore the
   * argument.
   */
  readonly onClick: (button: HTMLElement) => void;
}) {
  // currentTarget is the button even when the click lands on the icon inside it, where target
  // would be the icon.
  return (
    <CompactIconButton title={title} size="sm" onClick={(event) => onClick(event.currentTarget)}>
      <EditIcon />
    </CompactIconButton>
  );
}
