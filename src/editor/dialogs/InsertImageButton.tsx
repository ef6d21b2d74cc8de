/*
 * Shows a toolbar button that opens the dialog for inserting an image, and holds nothing but
 * whether that dialog is open.
 */
import type { SxProps, Theme } from '@mui/material/styles';
import { useState } from 'react';
import { PictureIcon } from '../../icons/commandIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { type InsertImage, InsertImageDialog } from './InsertImageDialog';

interface InsertImageButtonProps {
  /**
   * Called after the dialog has closed, so it can put the focus into the text.
   */
  readonly onImageInsert: InsertImage;
  readonly disabled?: boolean;
  readonly tabIndex?: number;
  readonly sx?: SxProps<Theme>;
}

export function InsertImageButton({ onImageInsert, disabled = false, tabIndex, sx }: InsertImageButtonProps) {
  // The dialog stays mounted while this is false, so it has to clear its own error when it closes.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <CompactIconButton
        title="插入图片"
        aria-haspopup="dialog"
        disabled={disabled}
        tabIndex={tabIndex}
        onClick={() => setOpen(true)}
        sx={sx}
      >
        <PictureIcon />
      </CompactIconButton>
      <InsertImageDialog open={isOpen} onClose={() => setOpen(false)} onImageInsert={onImageInsert} />
    </>
  );
}
