/*
 * Shows a proposal of several items as a list with checkboxes and submits only the ticked ones.
 * The checklist definition names the argument that holds the items and supplies the wording, and
 * useSelection keeps the ticks under the action id. This card draws the pending, running and
 * failed states itself and passes the others to PendingActionCard. Both routes share one submit
 * function, so the choice is kept either way.
 */
import { readRecords, readText } from '../../actions/toolArguments';
import { actionCardStatus } from '../cardKinds';
import type { CardProps } from '../cardProps';
import { PendingActionCard } from '../PendingActionCard';
import { CardFrame } from '../parts/CardFrame';
import { ActionFailedBadge, CardButton, CardLine, Spinner } from '../parts/cardParts';
import { ChecklistRows } from './ChecklistRows';
import type { Checklist } from './checklists';
import { useSelection } from './useSelection';

export function ActionChecklistCard({ checklist, ...props }: CardProps & { readonly checklist: Checklist }) {
  const { action, executing, compact, disabled, onExecute, onDismiss, onRevise } = props;
  const items = readRecords(action.args?.[checklist.field]);
  // This hook must stay above the early return below, since React needs the same hooks on each
  // render, whatever the status.
  const selection = useSelection(action.actionId, items);
  const count = selection.selected.length;
  // The chosen items go out as an override under the same field they were read from.
  const submit = () => onExecute(action, { [checklist.field]: selection.selected });

  const status = actionCardStatus(action, executing);
  const isRunning = status === 'running';
  const isFailed = status === 'failed';
  // Another try after a stop keeps to the choice.
  if (status !== 'pending' && !isRunning && !isFailed)
    return <PendingActionCard {...props} onExecute={submit} />;

  const intro = readText(checklist.intro?.(action.args ?? {}));
  // The header counts all items and the button only the ticked ones: for create_todos with 5 items
  // and 2 unticked, the header says 5 and the button 添加 3 条. At zero the button is disabled.
  const submitText = isFailed ? `重试 ${count} 条` : checklist.submit(count);
  return (
    <CardFrame
      action={action}
      compact={compact}
      label={checklist.header(items.length)}
      isFailed={isFailed}
      state={isFailed ? <ActionFailedBadge /> : isRunning && <Spinner />}
      aside={
        !isRunning &&
        items.length > 1 && (
          <>
            <CardButton onClick={selection.toggleAll}>
              {count === items.length ? '全不选' : '全选'}
            </CardButton>
            <CardLine>{`${count}/${items.length}`}</CardLine>
          </>
        )
      }
      buttons={
        <>
          {status === 'pending' && onDismiss && (
            <CardButton onClick={() => onDismiss(action)}>忽略</CardButton>
          )}
          {!isRunning && onRevise && <CardButton onClick={() => onRevise(action)}>修改</CardButton>}
          <CardButton isPrimary disabled={disabled || isRunning || count === 0} onClick={submit}>
            {isRunning && <Spinner />}
            {isRunning ? '正在执行' : submitText}
          </CardButton>
        </>
      }
    >
      {isFailed && action.error && <CardLine tone="error">{action.error}</CardLine>}
      {intro && <CardLine>{intro}</CardLine>}
      <CardLine>{checklist.effect?.(action.args ?? {})}</CardLine>
      <ChecklistRows {...{ items, selection, compact }} Item={checklist.Item} isLocked={isRunning} />
    </CardFrame>
  );
}
