/*
 * Draws a ring of progress around a chevron, as a button that asks the host to open or close the
 * checklist. Whether it is open is the host's to keep: `expanded` only sets the tooltip,
 * `aria-expanded` and the chevron's turn.
 */
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { memo } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { ChevronDownIcon } from '../../icons/controlIcons';
import { DURATION_MS, EASING } from '../../theme/motion';
import { PROGRESS_MOVE_MS, subtaskProgress } from './subtaskProgress';

interface SubtaskProgressToggleProps {
  readonly subtasks?: readonly TodoRecord[];
  readonly expanded?: boolean;
  readonly onToggle: () => void;
  /** In px. */
  readonly size?: number;
}

/** Stands in the place of the completion button: shows how far the subtasks are, and opens their checklist. */
export const SubtaskProgressToggle = memo(function SubtaskProgressToggle({
  subtasks = [],
  expanded = false,
  onToggle,
  size = 28,
}: SubtaskProgressToggleProps) {
  const { done, total, percent } = subtaskProgress(subtasks);
  if (total === 0) return null;
  const isFull = percent === 100;
  // Both rings share size and thickness, so the progress lies exactly over the full ring beneath.
  // At a size of 28 they are 26px across, and the chevron is 16.24px. Assistive technology skips
  // them; the count is in the tooltip's title.
  const ring = { variant: 'determinate', size: size - 2, thickness: 2.25, 'aria-hidden': true } as const;

  return (
    <Tooltip
      title={`${expanded ? '收起' : '展开'}子任务（${done}/${total}）`}
      enterDelay={450}
      placement="top"
    >
      <IconButton
        className="row-inline-action"
        aria-expanded={expanded}
        onMouseDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          event.stopPropagation();
          onToggle();
        }}
        sx={[BUTTON_SX, { width: size, height: size, color: isFull ? 'success.main' : 'text.secondary' }]}
      >
        <CircularProgress {...ring} value={100} sx={{ color: 'divider' }} />
        <CircularProgress {...ring} value={percent} color={isFull ? 'success' : 'primary'} />
        <ChevronDownIcon style={{ fontSize: size * 0.58, rotate: expanded ? '180deg' : '0deg' }} />
      </IconButton>
    </Tooltip>
  );
});

/**
 * Shared, because `transition` is one property: the chevron has to repeat the fade beside
 * `rotate`, or its own declaration would drop it.
 */
const FADE = `opacity 150ms ease, color ${DURATION_MS.normal}ms ease`;

/**
 * The two rings and the chevron lie in the same grid cell, one on top of the other. `&&&` raises
 * the specificity above that of simpler rules for the same parts.
 */
const BUTTON_SX = {
  flex: 'none',
  display: 'inline-grid',
  placeItems: 'center',
  padding: 0,
  borderRadius: '50%',
  '& > .MuiCircularProgress-root, & > svg': { gridArea: '1 / 1' },
  '&&& > .MuiCircularProgress-root': { transition: FADE },
  '&&& > svg': { transition: `${FADE}, rotate ${DURATION_MS.normal}ms ${EASING.standard}` },
  '& circle': { transition: `stroke-dashoffset ${PROGRESS_MOVE_MS}ms ${EASING.standard}` },
} as const;
