/*
 * Tests the memory settings page against a fake core that answers the bridge's channels. Each test
 * opens the page with default answers, replaces those it cares about, and then clicks, types or
 * pushes a status change. What counts is the text on screen and the requests that the core was
 * asked. A bare getByText is a check too, since it throws when the text isn't there.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { FoundMemory } from '../../../common/types/ai/memory';
import type { MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { MemorySettings } from './MemorySettings';

/**
 * An engine at rest: nothing downloading, nothing being reindexed. Tests spread it to change
 * single fields.
 */
const READY: MemoryEngineStatus = {
  state: 'ready',
  error: null,
  activeModel: 'base',
  models: [],
  reindex: null,
  download: null,
  autoMemory: true,
  lastIndexedAt: null,
};

/**
 * The time is built from local parts, where month 2 is March, so the expected text holds in any
 * time zone. The vecScore of 0.806 is what the list shows as 81%.
 */
const FOUND: FoundMemory = {
  id: 1,
  content: '只喝黑咖啡',
  metadata: {},
  category: 'preference',
  memory_layer: 'profile',
  source: 'ai_auto',
  source_key: null,
  created_at: 1,
  updated_at: new Date(2026, 2, 9, 8, 5).getTime(),
  score: 1,
  vecScore: 0.806,
};

/**
 * The given answers are spread last and so win over the defaults. By default the stats fail and
 * the list is empty, so a memory on screen must come from a search.
 */
async function open(answers: Parameters<typeof startFakeCore>[0] = {}) {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'mem0:status': () => READY,
    'mem0:stats': () => ({ success: false, error: 'no figures' }),
    'mem0:get': () => ({ success: true, memories: [] }),
    'mem0:search': () => ({ success: true, results: [FOUND] }),
    ...answers,
  });
  await renderTab(<MemorySettings />);
  return core;
}

/**
 * The async act lets the promises that a click starts settle before the test goes on.
 */
const click = (element: Element) => act(async () => void fireEvent.click(element));

/**
 * Types into the search field and presses Enter. With isComposing set, the key press stands for
 * one that belongs to an input method and confirms a word.
 */
function search(value: string, isComposing = false) {
  const field = screen.getByLabelText('搜索记忆');
  fireEvent.change(field, { target: { value } });
  return act(async () => void fireEvent.keyDown(field, { key: 'Enter', isComposing }));
}

it('asks for a restart when the core knows no memory', async () => {
  // An undefined answer overrides the default, which leaves the core without this channel.
  await open({ 'mem0:status': undefined });
  screen.getByText('重启 Zezar 后生效');
  expect(screen.queryByText('向量模型')).toBeNull();
});

it('reads the memories again when they have got new vectors, and not on the way', async () => {
  const core = await open();
  // With a reindex under way, the progress has to appear while the count of list requests stays at
  // the one from opening.
  await act(async () => core.push('mem0:status-changed', { ...READY, reindex: { done: 16, total: 40 } }));
  screen.getByText('重新整理中 16 / 40');
  expect(core.asked('mem0:get')).toHaveLength(1);
  // The reindex has gone from the status, and that is what must trigger the second read.
  await act(async () => core.push('mem0:status-changed', READY));
  expect(core.asked('mem0:get')).toHaveLength(2);
});

it('searches the chosen layer without using its memories, and not while a word is composed', async () => {
  const core = await open();
  // This label belongs to the layer with the id 'profile', which the expected request names.
  await click(screen.getByText('偏好'));
  await search('ka', true);
  await search(' 咖啡 ');
  // Exactly one request is allowed, as arrays must match in length: the Enter while composing may
  // not show up. The spaces around the word have to be trimmed, and touch must be false.
  expect(core.asked('mem0:search').flat()).toMatchObject([
    { query: '咖啡', options: { touch: false, layers: ['profile'] } },
  ]);
  screen.getByText('偏好 · 自动记忆 · 2026/03/09 08:05 · 相关度 81%');
  // A blank search leads back to the plain list, which is empty here.
  await search('  ');
  screen.getByText('还没有记忆');
});

it('drops the answer of a search when the layer has changed meanwhile', async () => {
  // Holds the search answer back until the test calls this, so the layer can change while the
  // request is still open.
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await open({ 'mem0:search': () => answered.then(() => ({ success: true, results: [FOUND] })) });
  await search('咖啡');
  await click(screen.getByText('近况'));
  // The answer for the old layer arrives now and must not reach the list.
  await act(async () => answer());
  expect(screen.queryByText(FOUND.content)).toBeNull();
});

it('keeps an edit that was refused in its dialog', async () => {
  await open({ 'mem0:update': () => ({ success: false, updated: false }) });
  await search('咖啡');
  await click(screen.getByLabelText('更多操作'));
  await click(screen.getByText('编辑'));
  fireEvent.change(screen.getByLabelText('记忆内容'), { target: { value: '只喝茶' } });
  await click(screen.getByText('保存'));
  // After the refusal the dialog has to keep the typed text, while the list behind it still shows
  // the old content.
  screen.getByText('保存失败');
  screen.getByDisplayValue('只喝茶');
  screen.getByText(FOUND.content);
});
