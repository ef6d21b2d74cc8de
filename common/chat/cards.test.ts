/*
 * Checks how cards are found, patched, thinned out and retired in a conversation. A card can stand
 * in the `actions` of a reply or within one of its `toolCalls`, and the helpers build both forms
 * so that the tests reach either place.
 */
import { expect, test } from 'vitest';
import type { AssistantMessage, PendingAction } from '../types/ai/conversation';
import { canExecute, findAction, latestCardsOnly, patchAction, supersedeStalePendingActions } from './cards';

function card(actionId: string, fields: Partial<PendingAction> = {}): PendingAction {
  return { actionId, name: 'edit_note', label: '', summary: '', args: {}, context: null, ...fields };
}

const reply = (...actions: PendingAction[]): AssistantMessage => ({
  role: 'assistant',
  content: '',
  actions,
});
const oldReply = (action: PendingAction): AssistantMessage => ({
  role: 'assistant',
  content: '',
  toolCalls: [{ name: action.name, done: true, action }],
});

test('a card is patched wherever it is held, and nothing else is touched', () => {
  const messages = [reply(card('a')), oldReply(card('b', { status: 'failed', error: '错' }))];
  const patched = patchAction(messages, 'b', { status: 'running', error: undefined });
  // The strict comparison demands that patching `error` with `undefined` removes the field instead
  // of leaving it empty.
  expect(findAction(patched, 'b')).toStrictEqual(card('b', { status: 'running' }));
  expect(findAction(messages, 'b')?.status).toBe('failed');
  // The message without the card must stay the same object, not become an equal copy.
  expect(patched[0]).toBe(messages[0]);
});

test.each([
  ['update_whiteboard', ['1', '4', '5', '6']],
  ['edit_note', ['0', '1', '2', '4', '5', '6']],
])('of several cards of %s only a replaced or repeated one goes', (name, left) => {
  // For `update_whiteboard` the target decides: 5 and '5' are the same one, so card 5 replaces
  // cards 0 and 2. For `edit_note` different changes to one note all stay. Card 3 goes under both
  // names, because card 4 repeats its empty arguments.
  const calls = [{ id: 5 }, { id: 6 }, { id: 5, append: 'a' }, {}, {}, { id: '5' }, { title: 'a' }];
  const cards = calls.map((args, index) => card(`${index}`, { name, args }));
  expect(latestCardsOnly(cards).map(({ actionId }) => actionId)).toEqual(left);
});

test('a new waiting card ends the wait of earlier ones', () => {
  const earlier = [
    reply(card('a'), card('b', { status: 'failed' })),
    oldReply(card('c', { status: 'pending' })),
  ];
  const messages = supersedeStalePendingActions([...earlier, reply(card('d'))]);
  const cards = ['a', 'b', 'c', 'd'].map((id) => findAction(messages, id));
  // A card without a status waits just like a `pending` one. The failed card keeps its status and
  // can still be executed.
  expect(cards.map((found) => found?.status)).toEqual(['superseded', 'failed', 'superseded', undefined]);
  expect(cards.map(canExecute)).toEqual([false, true, false, true]);

  // With nothing left to retire, the same array comes back.
  expect(supersedeStalePendingActions(messages)).toBe(messages);
  // The last reply brings no card, so the earlier ones go on waiting.
  const withoutCard = [...earlier, reply()];
  expect(supersedeStalePendingActions(withoutCard)).toBe(withoutCard);
});
