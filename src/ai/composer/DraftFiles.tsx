/*
 * Draws the files of a draft as chips, with a line for reading in progress and one for errors. It
 * has no state of its own: it follows the composer's store, and a removal goes through the
 * composer, whose changed state draws the chips anew.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { SxProps, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useStore } from 'zustand';
import { FileIcon } from '../../icons/composerIcons';
import { CloseIcon } from '../../icons/controlIcons';
import type { Composer } from './Composer';

interface DraftFilesProps {
  readonly composer: Composer;
  readonly sx?: SxProps<Theme>;
}

/** The files that go with the message, and why another one doesn't. */
export function DraftFiles({ composer, sx }: DraftFilesProps) {
  const { attachments, isReading, error } = useStore(composer.store);
  // The error counts by itself: when the only file was refused there are no chips, yet the reason
  // must be seen.
  if (attachments.length === 0 && !isReading && !error) return null;
  return (
    <Box sx={sx}>
      {attachments.length > 0 && (
        <Box sx={chipsSx}>
          {attachments.map((file) => (
            <Chip
              key={file.id}
              size="small"
              variant="outlined"
              label={file.name}
              icon={
                file.kind === 'image' ? (
                  <img src={file.dataUrl} alt="" width={20} height={20} />
                ) : (
                  <FileIcon />
                )
              }
              deleteIcon={<CloseIcon />}
              onDelete={() => composer.remove(file.id)}
            />
          ))}
        </Box>
      )}
      {isReading && <Typography sx={[lineSx, { color: 'text.secondary' }]}>正在读取附件…</Typography>}
      {error && (
        <Typography role="alert" sx={[lineSx, { color: 'error.main' }]}>
          {error}
        </Typography>
      )}
    </Box>
  );
}

/**
 * The errors of several files are joined into one text, which scrolls beyond 64 pixels instead of
 * growing on.
 */
const lineSx = { maxHeight: '64px', padding: '4px 8px 0', overflowY: 'auto', fontSize: '12px' } as const;

/**
 * A long name is held to a chip of 150 pixels. The picture beside it may not shrink, and is
 * cropped rather than distorted.
 */
const chipsSx = {
  display: 'flex',
  flexWrap: 'wrap',
  gap: '4px',
  padding: '4px 4px 2px',
  '& .MuiChip-root': { height: '26px', maxWidth: '150px', fontSize: '12px' },
  '& img': { flex: 'none', borderRadius: '4px', objectFit: 'cover' },
} as const;
