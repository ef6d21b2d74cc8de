import Box from '@mui/material/Box';
import Popover, { type PopoverOrigin, type PopoverVirtualElement } from '@mui/material/Popover';
import { useRef } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { keepEvents } from '../../utils/dom/keepEvents';
import { MAX_NOTE_TAGS } from '../../utils/notes/tags';
import { CompactIconButton } from '../CompactIconButton';
import { TagInput, type TagInputHandle, type TagInputProps } from './TagInput';

export interface TagPopoverProps
  extends Pick<
    TagInputProps,
    'value' | 'onChange' | 'placeholder' | 'maxTags' | 'getSuggestions' | 'noteContent' | 'noteId'
  > {
  /** Open while there is one. */
  readonly anchorEl: Element | PopoverVirtualElement | null;
  readonly onClose: () => void;
  readonly anchorOrigin?: PopoverOrigin;
  readonly transformOrigin?: PopoverOrigin;
}

export function TagPopover({
  anchorEl,
  onClose,
  maxTags = MAX_NOTE_TAGS,
  anchorOrigin = { vertical: 'bottom', horizontal: 'center' },
  transformOrigin = { vertical: 'top', horizontal: 'center' },
  ...field
}: TagPopoverProps) {
  const input = useRef<TagInputHandle>(null);
  const closeWithTyped = () => {
    input.current?.takeTyped();
    onClose();
  };
  return (
    <Popover
      {...keepEvents}
      open={anchorEl !== null}
      anchorEl={anchorEl}
      onClose={(_event, reason) => (reason === 'escapeKeyDown' ? onClose() : closeWithTyped())}
      anchorOrigin={anchorOrigin}
      transformOrigin={transformOrigin}
      slotProps={{
        paper: {
          role: 'dialog',
          'aria-label': '管理标签',
          sx: { width: 360, maxWidth: 'calc(100vw - 32px)', marginTop: '6px', padding: '10px 12px 12px' },
        },
      }}
    >
      <Box
        sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', marginBottom: '8px' }}
      >
        <Box sx={{ fontSize: '12.5px', fontWeight: 600, color: 'text.secondary' }}>管理标签</Box>
        <CompactIconButton title="关闭标签" size="sm" onClick={closeWithTyped}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <TagInput ref={input} autoFocus maxTags={maxTags} {...field} />
    </Popover>
  );
}
