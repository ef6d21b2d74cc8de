import { WIDGET_ACTIONS } from '../actions/actionKinds';
import type { CardProps } from './cardProps';
import { ActionChecklistCard } from './checklist/ActionChecklistCard';
import { CHECKLISTS } from './checklist/checklists';
import { PendingActionCard } from './PendingActionCard';
import { WidgetActionCard } from './widget/WidgetActionCard';

/** A change that the assistant proposes. A card shows what the core says of it and calls its handlers, no more. */
export function ActionCard(props: CardProps) {
  const { name, actionId } = props.action;
  const checklist = CHECKLISTS[name];
  if (checklist) return <ActionChecklistCard key={actionId} checklist={checklist} {...props} />;
  if (WIDGET_ACTIONS.has(name)) return <WidgetActionCard key={actionId} {...props} />;
  return <PendingActionCard {...props} />;
}
