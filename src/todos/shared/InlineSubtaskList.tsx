/*
 * Shows subtasks as entries that can be toggled, with a progress bar and a count beneath. Nothing
 * is ticked in here: an entry passes its subtask up through `onToggle`, and marks, bar and caption
 * change when new `subtasks` come down. Mouse events are held at the outer box, while `Entry`
 * deals with the keys itself.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import LinearProgress from '@mui/material/LinearProgress';
import type { CSSObject, SxProps, Theme } from '@mui/material/styles';
import { type KeyboardEvent, memo } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { DoneTodoIcon, OpenTodoIcon } from '../../icons/todoIcons';
import { EASING } from '../../theme/motion';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { sxList } from '../../ui/styles/sxList';
import { keepEvent } from '../../utils/dom/keepEvents';
import { PROGRESS_MOVE_MS, subtaskProgress, useAnimatedPercent } from './subtaskProgress';

interface InlineSubtaskListProps {
  readonly subtasks?: readonly TodoRecord[];
  readonly onToggle: (subtask: TodoRecord) => void;
  readonly busyIds?: ReadonlySet<number>;
  readonly compact?: boolean;
  readonly sx?: SxProps<Theme>;
}

/** The checklist under a todo. Nothing that happens in it reaches the row around it. */
export const InlineSubtaskList = memo(function InlineSubtaskList({
  subtasks = [],
  onToggle,
  busyIds,
  compact = false,
  sx,
}: InlineSubtaskListProps) {
  // `Progress` goes too, so its animation state begins afresh when subtasks come again.
  if (subtasks.length === 0) return null;
  return (
    <Box
      onClick={keepEvent}
      onDoubleClick={keepEvent}
      onContextMenu={keepEvent}
      onMouseDown={keepEvent}
      sx={[{ cursor: 'default' }, ...sxList(sx)]}
    >
      <Box role="list" aria-label="子任务" sx={(theme) => listSx(theme, compact)}>
        {subtasks.map((subtask) => (
          <Entry
            key={subtask.id}
            subtask={subtask}
            isBusy={busyIds?.has(subtask.id) ?? false}
            onToggle={() => onToggle(subtask)}
          />
        ))}
      </Box>
      <Progress {...subtaskProgress(subtasks)} />
    </Box>
  );
});

interface EntryProps {
  readonly subtask: TodoRecord;
  /**
   * Disables the button only. A double click or a key on the entry still calls `onToggle`, so the
   * receiver must turn away a busy subtask, as `ShownSubtasks.toggle` does.
   */
  readonly isBusy: boolean;
  readonly onToggle: () => void;
}

function Entry({ subtask: { content, is_completed }, isBusy, onToggle }: EntryProps) {
  const answerKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // Before the check of the target, so that Enter or Space on the button doesn't reach the row
    // either.
    event.stopPropagation();
    if (event.target !== event.currentTarget) return; // the button makes a click of it
    // Space would otherwise scroll the page.
    event.preventDefault();
    onToggle();
  };
  const mark = is_completed ? <DoneTodoIcon color="success" /> : <OpenTodoIcon color="disabled" />;

  return (
    <Box role="listitem" tabIndex={0} onDoubleClick={onToggle} onKeyDown={answerKey}>
      {/* Around the button, because a disabled one lets the second click of a double click through. */}
      <Box component="span" onDoubleClick={keepEvent} sx={{ display: 'flex' }}>
        <IconButton
          aria-label={`${is_completed ? '取消完成' : '完成'}子任务：${content}`}
          disabled={isBusy}
          onClick={onToggle}
          sx={{ width: '26px', height: '26px', padding: 0, '& .MuiSvgIcon-root': { fontSize: '17px' } }}
        >
          {isBusy ? <CircularProgress size={13} /> : mark}
        </IconButton>
      </Box>
      <Box component="span" title={content} sx={[TEXT_SX, is_completed ? DONE_TEXT_SX : null]}>
        {content}
      </Box>
    </Box>
  );
}

function Progress({ done, total, percent }: ReturnType<typeof subtaskProgress>) {
  // Feeds the caption alone. The bar, its label and the colour take the final `percent` at once,
  // and CSS moves the bar there.
  const shown = useAnimatedPercent(percent);
  const isFull = percent === 100;
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px', padding: '4px 6px 2px' }}>
      <LinearProgress
        aria-label={`子任务进度 ${percent}%`}
        variant="determinate"
        value={percent}
        color={isFull ? 'success' : 'primary'}
        sx={BAR_SX}
      />
      <Box component="span" sx={[CAPTION_SX, { color: isFull ? 'success.main' : 'text.secondary' }]}>
        {`${done}/${total} · ${shown}%`}
      </Box>
    </Box>
  );
}

/**
 * The border belongs to entries that follow another, so three entries get two lines and none
 * stands above the first. `focus-within` also matches an entry that is focused itself.
 */
function listSx({ palette }: Theme, compact: boolean): CSSObject {
  return {
    fontSize: compact ? '0.76rem' : '0.8rem',
    '& > *': {
      display: 'flex',
      alignItems: 'center',
      gap: '4px',
      minHeight: compact ? '31px' : '35px',
      paddingRight: '6px',
      userSelect: 'none',
      '&:hover, &:focus-within': { backgroundColor: palette.action.hover },
    },
    '& > * + *': { borderTop: `1px solid ${palette.divider}` },
  };
}

/**
 * `minWidth: 0` lets a long text shrink below its natural width inside the flex entry.
 */
const TEXT_SX = {
  minWidth: 0,
  ...ellipsisSx,
  color: 'text.primary',
  fontWeight: 550,
} as const;

/**
 * Comes after `TEXT_SX` in the `sx` array, so its colour and weight replace those: 550 becomes
 * 500.
 */
const DONE_TEXT_SX = {
  color: 'text.secondary',
  textDecoration: 'line-through',
  opacity: 0.68,
  fontWeight: 500,
};

/**
 * A determinate bar is moved by `transform`, so the transition has to name that property.
 */
const BAR_SX = {
  flex: 1,
  height: '3px',
  borderRadius: '2px',
  backgroundColor: 'divider',
  '& .MuiLinearProgress-bar': {
    borderRadius: '2px',
    transition: `transform ${PROGRESS_MOVE_MS}ms ${EASING.standard}`,
  },
} as const;

/**
 * Digits of equal width keep the caption from jittering while the number changes.
 */
const CAPTION_SX = { fontSize: '0.68rem', fontWeight: 700, fontVariantNumeric: 'tabular-nums' } as const;
