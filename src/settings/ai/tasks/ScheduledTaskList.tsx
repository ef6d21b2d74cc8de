/*
 * Lists the scheduled tasks with their rhythm and next run, and lets the user cancel them. The
 * list and the cancelling come from useScheduledTasks; this component turns them into rows and
 * words.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { CSSObject } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { REPEAT_LABELS } from '../../../../common/chat/repeatLabels';
import type { AutomationTask } from '../../../../common/types/ai/automation';
import { onFirstClick } from '../../../utils/dom/onFirstClick';
import { SettingRow } from '../../shared/SettingRow';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { Caption } from '../../shared/texts';
import { useScheduledTasks } from './useScheduledTasks';

/** What the assistant has been told to do later. Tasks are made in conversation; here they can be cancelled. */
export function ScheduledTaskList({ disabledSx }: { readonly disabledSx?: CSSObject }) {
  // While tasks is null neither the empty message nor a row appears, so "no tasks" isn't claimed
  // before the answer is in. The hook drops finished tasks when reading, so a finished row here is
  // one cancelled in this view: it stays, greyed out, with its button disabled.
  const { tasks, cancel } = useScheduledTasks();
  return (
    <section>
      <SettingsSectionLabel>定时任务</SettingsSectionLabel>
      <Caption component="p" sx={{ marginTop: '6px' }}>
        {
          '在对话里让 AI 安排，比如「每天早上 8 点把今天的待办和日程整理成简报」。到点后 AI 会自己完成并发通知，需要写入的内容仍要你确认。'
        }
      </Caption>
      <Box sx={disabledSx}>
        {tasks?.length === 0 && (
          <Typography color="textSecondary" sx={{ paddingY: '14px', fontSize: '14px' }}>
            还没有定时任务
          </Typography>
        )}
        {tasks?.map((task) => (
          <SettingRow
            key={task.id}
            disabled={task.finished}
            primary={task.title}
            secondary={
              <Tooltip describeChild title={task.prompt}>
                <span>{describeSchedule(task)}</span>
              </Tooltip>
            }
            action={
              <Button size="small" disabled={task.finished} onClick={onFirstClick(() => cancel(task.id))}>
                {task.finished ? '已取消' : '取消'}
              </Button>
            }
          />
        ))}
      </Box>
    </section>
  );
}

/**
 * Builds the line under the title, with the task's full prompt in a tooltip over it. A repeat
 * value without a label is shown as it is, and a failed last run adds a note at the end.
 */
function describeSchedule({ repeat, nextRunAt, lastStatus }: AutomationTask): string {
  // Uses the computer's own time zone. The h23 cycle writes midnight as 00, not 24. The year is
  // left out.
  const next = new Date(nextRunAt).toLocaleString('zh-CN', {
    month: 'numeric',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  });
  return `${REPEAT_LABELS[repeat] ?? repeat} · 下次 ${next}${lastStatus === 'failed' ? ' · 上次没有完成' : ''}`;
}
