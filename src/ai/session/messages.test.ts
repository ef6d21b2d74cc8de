/*
 * Checks the pure functions that decide how a conversation's messages are read: whether a text is
 * a plain yes, which cards such a yes would reach, which reports are redundant and which bracketed
 * notes are cut out. It also covers the picking of progress words. The cases feed literal messages
 * and test cards straight into the functions, without a store or a core.
 */
import { expect, it } from 'vitest';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { testCard } from '../cards/testCard';
import { LOADING_WORDS, pickLoadingWord } from './loadingWords';
import { confirmableActionsOf, isConfirmWord, stripCardNotes, visibleMessagesOf } from './messages';

// Trailing punctuation and a closing thanks are dropped before the lookup, so 'Yes, please!'
// becomes 'yes, please', which is in the set. Anything added beyond that, a question mark, or
// thanks alone is no yes.
it.each([
  [' 好的。', true],
  ['OK! ', true],
  ['Yes ；，', true],
  ['Yes.', true],
  ['Yes, please!', true],
  ['Yes, but make it six', false],
  ['Confirm', true],
  ['Sounds good, thanks', true],
  ['Do it tomorrow', false],
  ['行', true],
  ['是的', true],
  ['保存吧', true],
  ['好的～', true],
  ['好的，谢谢！', true],
  ['谢谢', false],
  ['不行', false],
  ['不是', false],
  ['好的，再加一条', false],
  ['好的呀', false],
  ['确认执行', false],
  ['好？', false],
  ['。', false],
])('%j confirms: %s', (text, confirms) => {
  expect(isConfirmWord(text)).toBe(confirms);
});

// Cards that failed or are done drop out without holding back the others.
it('lets a word confirm the waiting cards of the last reply', () => {
  const note = testCard('create_note');
  const reply = (...actions: ReturnType<typeof testCard>[]) =>
    ({ role: 'assistant', content: '', actions }) as const;
  expect(confirmableActionsOf([reply(note, testCard('add_memory', { status: 'failed' }))])).toEqual([note]);
  expect(confirmableActionsOf([reply(note, testCard('edit_notes', { status: 'done' }))])).toEqual([note]);
  const todos = testCard('create_todos', { args: { todos: [{ content: '订票' }] } });
  expect(confirmableActionsOf([reply(note, todos)])).toEqual([note, todos]);
  // A waiting card with nothing chosen blocks the whole reply, so even the note is not returned.
  expect(confirmableActionsOf([reply(note, testCard('create_todos'))])).toEqual([]);
  // Once the user has written again, that message is the last one, and it carries no cards.
  expect(confirmableActionsOf([reply(note), { role: 'user', content: '等等' }])).toEqual([]);
  // A report has actionResultFor set and is skipped in the search for the last reply, so the note
  // behind it is still found.
  const report = { role: 'assistant', content: '已编辑', actionResultFor: 'edit_notes' } as const;
  expect(confirmableActionsOf([reply(testCard('edit_notes', { status: 'done' }), note), report])).toEqual([
    note,
  ]);
});

it('hides a report only where its card says the same', () => {
  const card = testCard('create_note', { status: 'done', resultMessage: '已创建' });
  const messages: DisplayMessage[] = [
    { role: 'assistant', content: '好', actions: [card] },
    { role: 'assistant', content: '已创建', actionResultFor: card.actionId },
    { role: 'assistant', content: '已创建两篇', actionResultFor: card.actionId },
    { role: 'assistant', content: '已创建' },
  ];
  // Only the message at index 1 goes: the next one differs from the card's text, and the last
  // names no card.
  expect([...visibleMessagesOf(messages)]).toEqual(messages.toSpliced(1, 1));
});

it.each([
  ['好了\n[本条回复实际生成的确认卡：\n新建笔记]', '好了'],
  ['［ 注意: 本条回复没有调用任何写入工具］看 [这里](x)', '看 [这里](x)'],
  ['[注意：别忘了]', '[注意：别忘了]'],
])('strips the notes on cards from %j', (text, shown) => {
  expect(stripCardNotes(text)).toBe(shown);
});

// Eight picks are remembered, so any nine in a row differ. Two words remember one, which forces
// strict alternation from either start.
it('repeats no progress word soon', () => {
  expect(new Set(Array.from({ length: 9 }, () => pickLoadingWord(LOADING_WORDS))).size).toBe(9);
  const two = ['a', 'b'];
  expect(Array.from({ length: 4 }, () => pickLoadingWord(two)).join('')).toMatch(/abab|baba/);
});
