import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import type { CSSObject, Theme } from '@mui/material/styles';
import { memo } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { MultiSelectIcon } from '../../icons/listIcons';
import { accentTextColor } from '../../theme/accentTextColor';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { stillForm } from '../../ui/styles/stillForm';
import { Caption } from '../form/Caption';
import { subtaskProgress, useAnimatedPercent } from '../shared/subtaskProgress';
import { NewSubtaskField } from './NewSubtaskField';
import type { SubtaskEditing } from './SubtaskEditing';
import { SubtaskRow } from './SubtaskRow';

interface SubtasksBoxProps {
  readonly subtasks: readonly TodoRecord[];
  /**
   * Null when no toggle is under way. There is one at most, because `toggle` ignores further calls
   * until it is reset.
   */
  readonly togglingId: number | null;
  readonly newSubtask: string;
  /**
   * In the order of typing. `addUnsaved` takes them from the front, and each moves to the end of
   * `subtasks` once it is created.
   */
  readonly unsavedSubtasks: readonly string[];
  readonly canAdd: boolean;
  /**
   * They must be called on this object, as below: they are methods that use `this`, which would be
   * lost if one were passed on by itself.
   */
  readonly actions: Pick<SubtaskEditing, 'type' | 'addTyped' | 'toggle' | 'delete'>;
}

/**
 * Shared by the counting and the settling of the number, so that both take the same time.
 */
const COUNT_MS = 360;

/**
 * `memo` compares the props by identity. That works because `SubtaskEditing` puts new arrays in
 * the store instead of changing the old ones.
 */
export const SubtasksBox = memo(function SubtasksBox({
  subtasks,
  togglingId,
  newSubtask,
  unsavedSubtasks,
  canAdd,
  actions,
}: SubtasksBoxProps) {
  // Without stored subtasks the count, the bar and the hint are left out, but the list still
  // appears for one that is waiting. Waiting texts have no id and may be equal, so their key is
  // their index.
  const { done, total, percent } = subtaskProgress(subtasks);
  return (
    <Box component="section" aria-label="子任务" sx={boxSx}>
      <Caption sx={{ padding: '0 8px', fontVariantNumeric: 'tabular-nums' }}>
        <MultiSelectIcon sx={{ fontSize: '15px' }} />
        <Box sx={{ flex: 1 }}>子任务</Box>
        {total > 0 && <span>{`${done}/${total}`}</span>}
        {total > 0 && <AnimatedPercent value={percent} />}
      </Caption>
      {total > 0 && (
        <>
          <LinearProgress
            variant="determinate"
            value={percent}
            color={percent === 100 ? 'success' : 'primary'}
            aria-label="子任务进度"
            sx={{ height: '4px', margin: '0 8px', borderRadius: '2px', backgroundColor: 'divider' }}
          />
          <Box sx={{ padding: '6px 8px 4px', fontSize: '11.5px', color: 'text.secondary' }}>
            点击复选框，或双击子任务文字快速切换状态
          </Box>
        </>
      )}
      {total + unsavedSubtasks.length > 0 && (
        <Box component="ul" sx={listSx}>
          {subtasks.map((subtask) => (
            <SubtaskRow
              key={subtask.id}
              subtask={subtask}
              isToggling={subtask.id === togglingId}
              onToggle={() => actions.toggle(subtask)}
              onDelete={() => actions.delete(subtask)}
            />
          ))}
          {unsavedSubtasks.map((content, index) => (
            <Box key={index} ref={showRow} component="li" title={content} sx={unsavedSx}>
              {content}
            </Box>
          ))}
        </Box>
      )}
      <NewSubtaskField
        text={newSubtask}
        disabled={!canAdd}
        onChange={(text) => actions.type(text)}
        onAdd={() => actions.addTyped()}
      />
    </Box>
  );
});

/**
 * The inner box has the target value as its key, so a new target mounts it again and restarts its
 * animation. The outer box stays in place, as a live region should for its changes to be
 * announced. The colour goes by the target and not by the number shown, so it turns green at the
 * start of the count to 100.
 */
function AnimatedPercent({ value }: { readonly value: number }) {
  const shown = useAnimatedPercent(value, COUNT_MS);
  return (
    <Box aria-live="polite" sx={{ color: value === 100 ? 'success.main' : accentTextColor }}>
      <Box key={value} sx={settleSx}>{`${shown}%`}</Box>
    </Box>
  );
}

/**
 * The keyframes give only the start; the animation ends at the box's own style. `stillForm` is
 * spread last so that its rules come after these.
 */
const settleSx = {
  fontWeight: 700,
  animation: `settle ${COUNT_MS}ms ease-out`,
  '@keyframes settle': { from: { opacity: 0.72, transform: 'translateY(2px) scale(0.94)' } },
  ...stillForm(),
} as const;

/** The list can be longer than its room, and what was just typed stands last. */
const showRow = (row: HTMLElement | null) => row?.scrollIntoView?.({ block: 'nearest' });

/** Where the text will stand once there is a box to tick. */
const unsavedSx = {
  ...ellipsisSx,
  scrollMarginBottom: '40px', // together with the field below
  paddingLeft: '36px',
  lineHeight: '32px',
  fontSize: '13px',
  color: 'text.secondary',
} as const;

/**
 * Rows are 32px high, so five fit whole (160px) and a sixth is cut at 180px, which hints that the
 * list scrolls.
 */
const listSx = {
  ...thinScrollbarSx,
  scrollbarGutter: 'auto',
  maxHeight: '180px',
  margin: 0,
  padding: 0,
} as const;

/**
 * The background comes from the theme's own `custom` colours, hence a function.
 */
function boxSx({ custom }: Theme): CSSObject {
  return { padding: '12px 6px 8px', borderRadius: '10px', backgroundColor: custom.surface.inset };
}
