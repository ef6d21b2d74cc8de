/*
 * One proposed action is drawn according to its status. Actions that are set aside, running or
 * done leave early for a display of their own. What remains is waiting, failed or stopped, and
 * these share one frame in which the status decides on the buttons and the lines of text.
 */
import { isSetAside } from '../../../common/chat/cards';
import { ActionDoneRow, SetAsideActionRow } from './actionRows';
import { actionCardStatus, actionTitle } from './cardKinds';
import type { CardProps } from './cardProps';
import { ProposalDetails } from './ProposalDetails';
import { ActionResultLink } from './parts/ActionResultLink';
import { CardFrame } from './parts/CardFrame';
import { ActionFailedBadge, CardButton, CardLine, CardTitle } from './parts/cardParts';
import { RunningActionCard } from './RunningActionCard';

export function PendingActionCard(props: CardProps) {
  const { action, cards, executing, compact, disabled, onExecute, onDismiss, onRestore, onRevise } = props;
  // `executing` goes into the status as well, so use this value below and not `action.status`.
  const status = actionCardStatus(action, executing);
  if (isSetAside({ status })) return <SetAsideActionRow action={action} onRestore={onRestore} />;
  if (status === 'running') return <RunningActionCard action={action} compact={compact} />;
  if (status === 'done') return <ActionDoneRow action={action} />;

  const { error } = action;
  // Only a waiting card can be dismissed and shows the details of its proposal. The main button
  // calls the same handler in all three states and merely changes its label.
  const isPending = status === 'pending';
  const isFailed = status === 'failed';
  // The frame already says 已停止 for a stopped card, so an error of just these words isn't repeated
  // below the title.
  const isCancelled = status === 'cancelled';
  return (
    <CardFrame
      action={action}
      compact={compact}
      isFailed={isFailed}
      state={isFailed ? <ActionFailedBadge /> : isCancelled && '已停止'}
      buttons={
        <>
          {isPending && onDismiss && <CardButton onClick={() => onDismiss(action)}>忽略</CardButton>}
          {onRevise && <CardButton onClick={() => onRevise(action)}>修改</CardButton>}
          {isCancelled && action.resultNoteId && <ActionResultLink action={action} />}
          <CardButton isPrimary disabled={disabled} onClick={() => onExecute(action)}>
            {isPending ? '确认' : '重试'}
          </CardButton>
        </>
      }
    >
      <CardTitle>{actionTitle(action)}</CardTitle>
      {isFailed && error && <CardLine tone="error">{error}</CardLine>}
      {isCancelled && error && error !== '已停止' && <CardLine>{error}</CardLine>}
      {isPending && <ProposalDetails action={action} cards={cards} compact={compact} />}
    </CardFrame>
  );
}
