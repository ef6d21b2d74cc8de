/*
 * Pins down how a window's address becomes its starting data: which types read everything from the
 * query, which ask the core, and with what message a bad start is refused. The core is replaced by
 * a function that gives a fixed answer, so no window is needed.
 */
import { expect, test, vi } from 'vitest';
import type { ResultEnvelope } from '../../common/types/result';
import { readWindowStart } from './readWindowStart';

/**
 * By default the core succeeds without data, which is enough for the types that live on the
 * address alone.
 */
const read = (query: string, answer: ResultEnvelope<unknown> = { success: true }) =>
  readWindowStart(new URLSearchParams(query), async () => answer);

/**
 * What a card gets when the address names neither key nor layer: null, not undefined.
 */
const card = { key: null, layer: null };

// Flags are strict, and each has its own spelling: minibarMode counts only as "true", desktop only
// as "1". An unknown size such as "large" falls back to "medium".
test.each([
  ['type=note&noteId=12&minibarMode=true', { noteId: 12, minibarMode: true }],
  ['type=note&noteId=12&minibarMode=1', { noteId: 12, minibarMode: false }],
  ['type=widget&instanceId=a', { instanceId: 'a', size: 'medium', desktop: false, ...card }],
  [
    'type=widget&instanceId=a&size=compact&desktop=1&key=k&layer=top',
    { instanceId: 'a', size: 'compact', desktop: true, key: 'k', layer: 'top' },
  ],
  [
    'type=widget&instanceId=a&size=large&desktop=true',
    { instanceId: 'a', size: 'medium', desktop: false, ...card },
  ],
  ['type=home-card&cardId=notes', { cardId: 'notes', ...card }],
  ['type=external-file&path=%2Ftmp%2Fa%20b.md', { path: '/tmp/a b.md' }],
])('%s', async (query, windowData) => {
  // The expected type is read from the same query, so the table lists only the data.
  expect(await read(query)).toEqual({ windowType: new URLSearchParams(query).get('type'), windowData });
});

test('asks the core for what is too large for the address', async () => {
  const session = { todoId: 3, title: 'Write' };
  expect(await read('type=focus', { success: true, data: session })).toEqual({
    windowType: 'focus',
    windowData: session,
  });
  expect(await read('type=todo&minibarMode=true', { success: true, data: { filter: 'today' } })).toEqual({
    windowType: 'todo',
    windowData: { filter: 'today', minibarMode: true },
  });
});

// An empty noteId counts as missing, while "12abc" is refused by name instead of being read as 12.
test.each([
  ['', '无效的窗口参数'],
  ['type=calendar', '无效的窗口参数'],
  ['type=note&noteId=', '无效的窗口参数'],
  ['type=note&noteId=12abc', '无效的窗口参数: noteId'],
  ['type=widget', '无效的窗口参数'],
  // After a reload of the page the core has nothing left to give.
  ['type=todo', '无法加载Todo数据'],
  ['type=focus', '无法加载专注会话'],
  ['type=reminder', '无法加载待办提醒'],
])('refuses "%s"', async (query, message) => {
  // An Error object makes toThrow compare the whole message; a string would also match a longer
  // one, such as the one ending in "noteId".
  await expect(read(query)).rejects.toThrow(new Error(message));
});

// A rejected call has a message of its own, different from that for an answer without data.
test('tells when the core could not be asked', async () => {
  const getInitData = vi.fn().mockRejectedValue(new Error('closed'));
  await expect(readWindowStart(new URLSearchParams('type=reminder'), getInitData)).rejects.toThrow(
    '加载待办提醒时出错',
  );
});
