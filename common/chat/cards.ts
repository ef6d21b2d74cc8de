import type { DisplayMessage, PendingAction } from '../types/ai/conversation';

// Messages of earlier versions keep a card on its tool marker, so cards are read and changed in both places.

export function getMessagePendingActions(message: DisplayMessage | null | undefined): PendingAction[] {
  if (message?.role !== 'assistant') return [];
  const held = [...(message.actions ?? []), ...(message.toolCalls ?? []).map((marker) => marker?.action)];
  const cards = held.filter(isCard);
  return cards.filter(
    (card, index) => cards.findIndex(({ actionId }) => actionId === card.actionId) === index,
  );
}

export function findAction(messages: readonly DisplayMessage[], actionId: string): PendingAction | null {
  return messages.flatMap(getMessagePendingActions).find((card) => card.actionId === actionId) ?? null;
}

/** A field that the patch sets to `undefined` is cleared. */
export function patchAction(
  messages: readonly DisplayMessage[],
  actionId: string,
  patch: Partial<PendingAction>,
): DisplayMessage[] {
  return messages.map((message) => patchCards(message, (card) => card.actionId === actionId, patch));
}

/** For these the model is told that another call replaces the card. */
const REPLACED_BY_THE_NEXT: ReadonlySet<string> = new Set([
  'create_whiteboard',
  'update_whiteboard',
  'create_widget',
  'update_widget',
]);

/** Leaves out proposals that a later one replaces or repeats. */
export function latestCardsOnly(cards: readonly PendingAction[]): readonly PendingAction[] {
  const latest = new Map(cards.map((card, index) => [subjectOf(card), index]));
  if (latest.size === cards.length) return cards;
  return cards.filter((card, index) => latest.get(subjectOf(card)) === index);
}

export function isWaiting(card: PendingAction): boolean {
  return !card.status || card.status === 'pending';
}

/** The user has ignored it, or a later one came. What it holds may stand nowhere else. */
export function isSetAside({ status }: Pick<PendingAction, 'status'>): boolean {
  return status === 'dismissed' || status === 'superseded';
}

export function canExecute(card: PendingAction | null | undefined): boolean {
  return !!card && (isWaiting(card) || card.status === 'failed' || card.status === 'cancelled');
}

/** When the newest reply asks for a confirmation, earlier ones no longer do. */
export function supersedeStalePendingActions(messages: readonly DisplayMessage[]): readonly DisplayMessage[] {
  if (!getMessagePendingActions(messages.at(-1)).some(isWaiting)) return messages;
  const next = messages.map((message, index) =>
    index < messages.length - 1 ? patchCards(message, isWaiting, { status: 'superseded' }) : message,
  );
  return next.some((message, index) => message !== messages[index]) ? next : messages;
}

function patchCards(
  message: DisplayMessage,
  isMeant: (card: PendingAction) => boolean,
  patch: Partial<PendingAction>,
): DisplayMessage {
  if (message?.role !== 'assistant') return message;
  const needsPatch = (card: PendingAction | undefined): card is PendingAction =>
    isCard(card) && isMeant(card);
  const { actions, toolCalls } = message;
  const inActions = actions?.some(needsPatch);
  const inMarkers = toolCalls?.some((marker) => needsPatch(marker?.action));
  if (!inActions && !inMarkers) return message;

  const patched = (card: PendingAction) => withoutUndefined({ ...card, ...patch });
  return {
    ...message,
    ...(inActions && { actions: actions?.map((card) => (needsPatch(card) ? patched(card) : card)) }),
    ...(inMarkers && {
      toolCalls: toolCalls?.map((marker) =>
        needsPatch(marker?.action) ? { ...marker, action: patched(marker.action) } : marker,
      ),
    }),
  };
}

function withoutUndefined(card: PendingAction): PendingAction {
  for (const [name, value] of Object.entries(card))
    if (value === undefined) Reflect.deleteProperty(card, name);
  return card;
}

function isCard(entry: PendingAction | undefined): entry is PendingAction {
  return Boolean(entry?.actionId);
}

function subjectOf({ name, args }: PendingAction): string {
  // What is new has no id yet. Its name tells a corrected version from another thing.
  const called = args?.target_note_id ?? args?.id ?? args?.title ?? args?.widget_name ?? '';
  const subject = REPLACED_BY_THE_NEXT.has(name) ? called : args;
  // A model may write an id as a number or as a text.
  return `${name}:${typeof subject === 'object' ? JSON.stringify(subject) : subject}`;
}
