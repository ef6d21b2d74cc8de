/*
 * Shows a `TagInput` in a popover beside an anchor, with a title and a close button. The parent
 * holds the open state through `anchorEl` and is asked to end it through `onClose`. Closing by the
 * button or a click outside first takes in the name being typed, while Escape drops it. As the
 * content grows, `Growing` has the popover placed again.
 */
import Box from '@mui/material/Box';
import Popover, {
  type PopoverActions,
  type PopoverOrigin,
  type PopoverVirtualElement,
} from '@mui/material/Popover';
import { type ReactNode, type RefObject, useLayoutEffect, useReducer, useRef } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { keepEvents } from '../../utils/dom/keepEvents';
import { MAX_NOTE_TAGS } from '../../utils/notes/tags';
import { CompactIconButton } from '../CompactIconButton';
import { useHeightReport } from '../useHeightReport';
import { TagInput, type TagInputHandle, type TagInputProps } from './TagInput';

export interface TagPopoverProps
  extends Pick<
    TagInputProps,
    'value' | 'onChange' | 'placeholder' | 'maxTags' | 'getSuggestions' | 'noteContent' | 'noteId'
  > {
  /** Open while there is one. */
  readonly anchorEl: Element | PopoverVirtualElement | null;
  /**
   * Only a request: the popover stays until the parent sets `anchorEl` to null.
   */
  readonly onClose: () => void;
  readonly anchorOrigin?: PopoverOrigin;
  readonly transformOrigin?: PopoverOrigin;
}

/**
 * `maxTags` is taken out to get its default here, since `TagInput` would otherwise fall back on
 * its own limit of 10. The remaining field props pass through untouched.
 */
export function TagPopover({
  anchorEl,
  onClose,
  maxTags = MAX_NOTE_TAGS,
  anchorOrigin = { vertical: 'bottom', horizontal: 'center' },
  transformOrigin = { vertical: 'top', horizontal: 'center' },
  ...field
}: TagPopoverProps) {
  const input = useRef<TagInputHandle>(null);
  const popover = useRef<PopoverActions>(null);
  // The order matters: the name has to be reported while the input is still there and before the
  // parent hears of the closing.
  const closeWithTyped = () => {
    input.current?.takeTyped();
    onClose();
  };
  return (
    <Popover
      {...keepEvents}
      action={popover}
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
      <Growing popover={popover}>
        <TagInput ref={input} autoFocus maxTags={maxTags} {...field} />
      </Growing>
    </Popover>
  );
}

interface GrowingProps {
  readonly popover: RefObject<PopoverActions | null>;
  readonly children: ReactNode;
}

/** The suggestions come late. Low in the window they would lie outside it, were the popover not placed again. */
function Growing({ popover, children }: GrowingProps) {
  // Keeps the greatest height reported so far. Heights of 40, 120 and 90 give 40, 120 and 120, so
  // the popover is placed again when it grows but doesn't jump about when the list gets shorter.
  const [tallest, reportHeight] = useReducer(Math.max, 0);
  // Runs before the browser paints, so the popover isn't seen in its old place first. A height of
  // 0 means that nothing has been reported yet.
  useLayoutEffect(() => {
    if (tallest > 0) popover.current?.updatePosition();
  }, [tallest, popover]);
  return <div ref={useHeightReport(reportHeight)}>{children}</div>;
}
