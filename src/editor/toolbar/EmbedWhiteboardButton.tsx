/*
 * Shows a toolbar button that opens a note picker for whiteboards and hands the reference of the
 * chosen one to the host. The open state lives here, and the host decides whether the whiteboard
 * fits.
 */
import { useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { NotePickerDialog } from '../../ui/notePicker/NotePickerDialog';
import { itemRef } from '../../utils/links/itemLinks';
import { EDITOR_COMMANDS } from './editorCommands';

interface EmbedWhiteboardButtonProps {
  /** Answers whether there is room for a whiteboard at the caret. */
  readonly onEmbed: (reference: string) => boolean;
  readonly disabled: boolean;
  readonly tabIndex: number;
}

export function EmbedWhiteboardButton({ onEmbed, ...button }: EmbedWhiteboardButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.embedWhiteboard;
  const [isOpen, setIsOpen] = useState(false);
  // A refusal by the host becomes an error thrown into the picker's onSelect, so a choice that had
  // no effect does not pass for a success.
  const embed = (note: PageNote) => {
    if (!onEmbed(itemRef(note))) throw new Error('当前位置无法插入画布，请回到正文重试');
  };
  return (
    <>
      <CompactIconButton {...button} title={label} aria-haspopup="dialog" onClick={() => setIsOpen(true)}>
        <Icon />
      </CompactIconButton>
      <NotePickerDialog whiteboards open={isOpen} onClose={() => setIsOpen(false)} onSelect={embed} />
    </>
  );
}
