/*
 * Folds short lists of chunks into a draft, starting from an empty one, and checks the text, the
 * tool markers and the steps that come out. Identity checks with `toBe` show that untouched parts
 * are shared and not copied.
 */
import { expect, test } from 'vitest';
import type { ChatChunk } from '../types/ai/chatChunk';
import { applyChunk, emptyDraft } from './draft';

const fold = (...chunks: ChatChunk[]) => chunks.reduce(applyChunk, emptyDraft());
const start = (id: number): ChatChunk => ({ type: 'tool_start', name: 'edit_note', args: { id } });
const end = (result: string): ChatChunk => ({ type: 'tool_end', name: 'edit_note', result });

test('text grows, and the rest is shared with the draft before', () => {
  const draft = fold(start(1), { type: 'content', content: '一' });
  const next = applyChunk(draft, { type: 'error', content: '断了' });
  expect([draft.streamContent, next.streamContent]).toEqual(['一', '一\n\n\u26a0\ufe0f 断了']);
  expect(next.toolCalls).toBe(draft.toolCalls);
  expect(applyChunk(draft, undefined)).toBe(draft);
});

test('markers close in order, and only a proposal leaves a card', () => {
  const proposal = {
    requiresConfirmation: true,
    actionId: 'a',
    label: '编辑',
    summary: '改',
    confirmationHint: '…',
  };
  // Four results meet three open markers. The second lacks an `actionId`, so its error fills the
  // summary and no card is made. The third cannot be parsed and closes its marker bare. The fourth
  // finds no marker left open and changes nothing.
  const results = [JSON.stringify(proposal), '{"requiresConfirmation":true,"error":"错"}', 'no JSON', 'null'];
  const { toolCalls, activeTool } = fold(...[1, 2, 3].map(start), ...results.map(end));
  // `args` is empty because it comes from the answer, not from the call with id 1.
  // `confirmationHint` is dropped.
  const action = { actionId: 'a', name: 'edit_note', args: {}, context: null, label: '编辑', summary: '改' };
  expect(activeTool).toBeNull();
  expect(toolCalls).toStrictEqual([
    { name: 'edit_note', args: { id: 1 }, done: true, summary: '改', action },
    { name: 'edit_note', args: { id: 2 }, done: true, summary: '错', error: '错' },
    { name: 'edit_note', args: { id: 3 }, done: true },
  ]);
});

test('steps are started, written and ended', () => {
  const { steps } = fold(
    { type: 'step_start', stepId: 'a', title: '章', meta: { words: 0, order: 1 } },
    { type: 'step_token', stepId: 'a', token: '一' },
    { type: 'step_token', stepId: 'b', token: '二' },
    { type: 'step_update', stepId: 'a', meta: { words: 1 } },
    { type: 'step_end', stepId: 'a' },
  );
  // Step b was never started: its first token creates it, without title or status. The update
  // replaces `words` and keeps `order`.
  expect(steps).toEqual([
    { id: 'a', title: '章', status: 'done', content: '一', meta: { words: 1, order: 1 } },
    { id: 'b', content: '二' },
  ]);
});
