/*
 * Picks the card for a widget action by its status. A running one shows its stages live, a
 * finished one with result data shows the result, and the rest goes to the general
 * PendingActionCard with the same props.
 */
import { useWidgetProgressStore } from '../../actions/progressStores';
import { actionCardStatus, actionTitle } from '../cardKinds';
import type { CardProps } from '../cardProps';
import { PendingActionCard } from '../PendingActionCard';
import { ActionStopButton, useTaskPhase } from '../parts/ActionStopButton';
import { CardFrame } from '../parts/CardFrame';
import { CardTitle } from '../parts/cardParts';
import { WidgetResultCard } from './WidgetResultCard';
import { WidgetStageList } from './WidgetStageList';

export function WidgetActionCard(props: CardProps) {
  const { action, executing, compact } = props;
  const status = actionCardStatus(action, executing);
  if (status === 'running') return <RunningWidgetCard action={action} compact={compact} />;
  // A finished action without resultData falls through to the general card, since WidgetResultCard
  // can't do without it.
  if (status === 'done' && action.resultData) {
    return <WidgetResultCard action={action} result={action.resultData} compact={compact} />;
  }
  return <PendingActionCard {...props} />;
}

function RunningWidgetCard({ action, compact }: Pick<CardProps, 'action' | 'compact'>) {
  const { actionId, name } = action;
  // With no phase the stop button is left out, while the stages are still drawn.
  const phase = useTaskPhase(actionId);
  // Undefined until this action has an entry; the list then shows every stage as 'later'.
  const progress = useWidgetProgressStore(({ byAction }) => byAction[actionId]);
  return (
    <CardFrame
      action={action}
      compact={compact}
      isLive
      label={name === 'update_widget' ? '正在修改组件' : '正在生成组件'}
      buttons={phase && <ActionStopButton actionId={actionId} phase={phase} />}
    >
      <CardTitle>{actionTitle(action)}</CardTitle>
      <WidgetStageList progress={progress} />
    </CardFrame>
  );
}
