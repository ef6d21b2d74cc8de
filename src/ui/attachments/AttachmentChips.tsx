/*
 * Shows the files that wait beside a field as a row of small chips, or nothing at all when there
 * are none. It holds no state: the cross on a chip only passes the id on, and the chip goes once
 * the caller hands in a list without it.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { PictureIcon } from '../../icons/commandIcons';
import { FileIcon, MicrophoneIcon } from '../../icons/composerIcons';
import { CloseIcon } from '../../icons/controlIcons';
import type { PendingAttachment } from './storeFile';

interface AttachmentChipsProps {
  readonly attachments: readonly PendingAttachment[];
  readonly onRemove: (id: string) => void;
  /** Below a field that is too narrow for a row. */
  readonly isWrapped?: boolean;
}

/**
 * Stands in for the preview when an attachment has no `previewUrl`, whatever its type.
 */
const ICONS = { image: <PictureIcon />, audio: <MicrophoneIcon />, file: <FileIcon /> } as const;

export function AttachmentChips({ attachments, onRemove, isWrapped = false }: AttachmentChipsProps) {
  // Without this the padding of the row would take up room under an empty field.
  if (attachments.length === 0) return null;
  return (
    <Box sx={[rowSx, isWrapped && { flexWrap: 'wrap', paddingX: 0 }]}>
      {attachments.map(({ id, type, name, previewUrl }) => (
        <Chip
          key={id}
          size="small"
          variant="outlined"
          label={type === 'audio' ? '语音' : name}
          icon={previewUrl ? <img src={previewUrl} alt="" width={22} height={22} /> : ICONS[type]}
          deleteIcon={<CloseIcon />}
          onDelete={() => onRemove(id)}
        />
      ))}
    </Box>
  );
}

/**
 * The chips may not shrink, so a long row scrolls sideways unless `isWrapped` lets it break.
 */
const rowSx = {
  display: 'flex',
  gap: '6px',
  padding: '10px 12px 4px',
  overflowX: 'auto',
  '& .MuiChip-root': { flex: 'none', height: '30px', maxWidth: '200px' },
  '& img': { flex: 'none', borderRadius: '5px', objectFit: 'cover' },
} as const;
