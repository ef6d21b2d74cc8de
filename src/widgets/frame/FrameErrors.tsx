/*
 * Shows a widget's newest error in one line, with a button that unfolds the whole list and, where
 * the host gave `onFixRequest`, another that hands over all the errors. The list belongs to the
 * caller; only whether it is unfolded is kept here.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { FrameBanner } from './FrameBanner';
import type { WidgetFrameError, WidgetFrameProps } from './frameTypes';

interface FrameErrorsProps extends Pick<WidgetFrameProps, 'onFixRequest'> {
  readonly errors: readonly WidgetFrameError[];
}

/** What went wrong in a widget, under its frame. */
export function FrameErrors({ errors, onFixRequest }: FrameErrorsProps) {
  // Stands before the early return, because hooks must run in the same order on every render.
  const [isOpen, setOpen] = useState(false);
  // The newest error is expected at the end: of three, the third is the headline and the button
  // counts 3.
  const latest = errors.at(-1);
  if (!latest) return null;
  return (
    <FrameBanner tone="error" text={`组件出错：${latest.message}`} isOneLine>
      <Button size="small" color="inherit" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? '收起' : `详情（${errors.length}）`}
      </Button>
      {onFixRequest && (
        <Button size="small" onClick={() => onFixRequest(errors)}>
          让 AI 修复
        </Button>
      )}
      {isOpen && (
        <Box component="pre" sx={detailsSx}>
          {errors.map(({ message, stack }) => (stack ? `${message}\n${stack}` : message)).join('\n\n')}
        </Box>
      )}
    </FrameBanner>
  );
}

const detailsSx = {
  // Stronger than the styles of a note, in which a widget can stand.
  '&&&': {
    flexBasis: '100%',
    maxHeight: 200,
    margin: '0 0 4px',
    padding: 0,
    border: 0,
    background: 'none',
    overflow: 'auto',
    color: 'text.secondary',
    fontSize: '11.5px',
    whiteSpace: 'pre-wrap',
    overflowWrap: 'anywhere',
    userSelect: 'text',
  },
} as const;
