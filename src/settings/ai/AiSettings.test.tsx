/*
 * Tests the assistant's settings tab from the outside: it is rendered against a fake core,
 * operated through its labels, and judged by its texts and by the save requests that reach the
 * core. Most cases go through one helper that supplies working answers, which a test overrides to
 * make loading or saving fail. The main concern is when edits are sent and which fields go with
 * them. The last case runs the example playback hook alone, under fake timers.
 */
import { act, fireEvent, renderHook, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { AiConfig } from '../../../common/types/ai/ai';
import type { AutomationTask } from '../../../common/types/ai/automation';
import { useVisionFlag } from '../../ai/composer/useVisionFlag';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { AiSettings } from './AiSettings';
import { useExamplePlayback } from './overview/useExamplePlayback';
import { AI_DEFAULTS } from './useAiSettings';

const PROVIDER = { description: '', requiresApiKey: true, requiresApiUrl: false };

/**
 * Renders the tab over the defaults merged with the given config. The extra answers are spread
 * last, so a test can replace any standard one. What comes back includes saved, a function rather
 * than a list, so that it reads the requests made up to the moment it is called.
 */
async function open(stored: Partial<AiConfig>, answers: Parameters<typeof startFakeCore>[0] = {}) {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'ai:get-config': () => ({ success: true, data: { ...AI_DEFAULTS, ...stored } }),
    'ai:save-config': () => ({ success: true }),
    'ai:automations-list': () => ({ success: true, data: [] }),
    'ai:get-providers': () => ({
      success: true,
      data: [
        { ...PROVIDER, id: 'openai', name: 'First', models: ['one', 'two'] },
        { ...PROVIDER, id: 'deepseek', name: 'Second', models: ['three', 'four'] },
      ],
    }),
    ...answers,
  });
  const page = await renderTab(<AiSettings />);
  return { ...page, saved: () => core.asked('ai:save-config').flat() };
}

/**
 * The async act also waits for promises that the click sets off, such as a save and the render
 * after it. Typing below goes without it, since a typed key is not expected to be sent at once.
 */
const click = (element: Element) => act(async () => void fireEvent.click(element));
const typeKey = (value: string) => fireEvent.change(screen.getByLabelText('API 密钥'), { target: { value } });

// Real timers come back even if the playback test fails halfway; otherwise later tests would wait
// on a clock that never moves.
afterEach(() => {
  vi.useRealTimers();
});

it('sends what was changed and nothing else, a typed key at the latest when the tab goes', async () => {
  const { saved, unmount } = await open({ apiKey: 'old', webSearchApiKey: 'search' });
  await click(screen.getByLabelText('启用 AI'));
  typeKey('new');
  // The switch is saved immediately and alone. The typed key is still pending here and does not
  // ride along.
  expect(saved()).toEqual([{ enabled: true }]);

  unmount();
  // Leaving the tab sends the pending key by itself. The stored webSearchApiKey must not appear,
  // since it was never edited.
  expect(saved()[1]).toEqual({ apiKey: 'new' });
});

it('gives no provider the key that was typed for another', async () => {
  const { saved } = await open({ provider: 'openai' });
  typeKey('new');
  // The Material UI select opens on mouse down, so a click event would not show its options.
  fireEvent.mouseDown(screen.getByText('First'));
  await click(screen.getByText('Second'));
  // The order matters: the key goes out while the first provider is still selected, and only then
  // does the provider change. The field is empty afterwards, so the key cannot be taken for one of
  // the second provider.
  expect(saved()).toEqual([{ apiKey: 'new' }, { provider: 'deepseek' }]);
  expect(screen.getByLabelText('API 密钥')).toHaveProperty('value', '');
});

// The choice of provider outlives the tab when its save fails. On reopening, the core still
// reports the old provider's key, and showing that beside the new provider would pair the wrong
// two. Once a save succeeds, the field shows what the core reports again.
it('shows no key of the former provider beside one that could not be stored yet', async () => {
  // Read by the answer at each request, so flipping it later makes the same fake core start
  // accepting saves.
  let canSave = false;
  const answers = { 'ai:save-config': () => ({ success: canSave, error: 'disk full' }) };
  const { unmount } = await open({ apiKey: 'first' }, answers);
  fireEvent.mouseDown(screen.getByText('First'));
  await click(screen.getByText('Second'));
  await act(async () => unmount());
  await open({ apiKey: 'first' }, answers);
  screen.getByText('Second');
  expect(screen.getByLabelText('API 密钥')).toHaveProperty('value', '');
  canSave = true;
  await click(screen.getByLabelText('启用 AI'));
  expect(screen.getByLabelText('API 密钥')).toHaveProperty('value', 'first');
});

// Without a loaded config the form shows values that are not the user's, so neither the switch,
// nor the typed key, nor leaving the tab may write anything.
it('saves nothing after a failed load, and says so', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { saved, unmount } = await open({}, { 'ai:get-config': () => ({ success: false, error: 'locked' }) });
  screen.getByText('加载 AI 配置失败');
  await click(screen.getByLabelText('启用 AI'));
  typeKey('new');
  unmount();
  expect(saved()).toEqual([]);
});

it('keeps what was entered when the save fails, and says why', async () => {
  await open({}, { 'ai:save-config': () => ({ success: false, error: 'disk full' }) });
  await click(screen.getByLabelText('启用 AI'));
  screen.getByText('disk full');
  screen.getByText('还没配置模型');
});

it('says of a server at home that it needs a word as its key', async () => {
  await open({ enabled: true, provider: 'custom', apiUrl: 'http://127.0.0.1:11434/v1' });
  screen.getByText('还没配置模型');
  screen.getByText('本地服务一般不检查密钥，填任意一个词即可');
});

// Two cases share one config: a model missing from the provider's list is still shown, and a count
// that is not a number appears as the default, 5. The request for the new provider must carry no
// model; the core picks one, and the tab then shows it.
it('shows a model that is not listed, and leaves it to the core which one another provider has', async () => {
  const stored = { ...AI_DEFAULTS, model: 'retired', webSearchCount: Number.NaN };
  const { saved } = await open(
    {},
    {
      'ai:get-config': () => ({ success: true, data: stored }),
      'ai:save-config': () => {
        // Stands in for the core choosing a model during the save; the next read of the config
        // returns this same changed object.
        Object.assign(stored, { provider: 'deepseek', model: 'four' });
        return { success: true };
      },
    },
  );
  screen.getByText('retired');
  screen.getByText('单次返回结果数：5');
  fireEvent.mouseDown(screen.getByText('First'));
  await click(screen.getByText('Second'));
  expect(saved()).toMatchObject([{ provider: 'deepseek' }]);
  expect(saved()[0]).not.toHaveProperty('model');
  screen.getByText('four');
});

// The hook stays mounted across the click, as an open panel would, so it has to learn of the
// change without being rendered anew by the test.
it('tells an open panel of the assistant that the model now reads pictures', async () => {
  let visionEnabled = false;
  await open({}, { 'ai:get-config': () => ({ success: true, data: { ...AI_DEFAULTS, visionEnabled } }) });
  const { result } = renderHook(() => useVisionFlag());
  visionEnabled = true;
  await click(screen.getByLabelText('启用看懂图片'));
  expect(result.current).toBe(true);
});

// Three tasks are stored, one of them finished. Months count from 0 in Date, so month 2 is the 3
// in "3/9".
it('lists the tasks that are still to run, and keeps their places while some are cancelled', async () => {
  const task: AutomationTask = {
    id: 'brief',
    title: '简报',
    prompt: '整理今天的待办',
    repeat: 'weekdays',
    nextRunAt: new Date(2026, 2, 9, 0, 5).getTime(),
    dayOfMonth: 9,
    createdAt: 0,
    lastRunAt: null,
    lastStatus: 'failed',
  };
  let tasks: AutomationTask[] = [
    task,
    { ...task, id: 'plan', repeat: 'daily' },
    { ...task, id: 'over', finished: true },
  ];
  await open(
    {},
    {
      'ai:automations-list': () => ({ success: true, data: tasks }),
      'ai:automations-remove': (id) => {
        tasks = tasks.filter((one) => one.id !== id);
        return { success: true };
      },
    },
  );
  screen.getByText('每个工作日 · 下次 3/9 00:05 · 上次没有完成');
  const [first, second] = screen.getAllByText('取消');
  await click(first as HTMLElement);
  // The cancelled task keeps its row with a changed label although the core no longer has it, so
  // the second button does not move under the pointer. When both are cancelled the empty message
  // appears, even though the finished task is still stored.
  expect([first, second].map((button) => button?.textContent)).toEqual(['已取消', '取消']);
  await click(second as HTMLElement);
  screen.getByText('还没有定时任务');
});

it('plays the examples in turn, and leaves no timer behind', () => {
  vi.useFakeTimers();
  const { result, unmount } = renderHook(useExamplePlayback);
  act(() => result.current.select(3));
  // Times are counted from selecting example 3. The first step appears at 900 ms (899 is one too
  // early), and three more follow at 700 ms intervals. The fourth stays for 2600 ms, after which
  // playback wraps round to example 0 with nothing revealed.
  const seen = [899, 1, 700, 700, 700, 2599, 1].map((wait) => {
    act(() => vi.advanceTimersByTime(wait));
    return `${result.current.index}.${result.current.revealed}`;
  });
  expect(seen).toEqual(['3.0', '3.1', '3.2', '3.3', '3.4', '3.4', '0.0']);
  unmount();
  expect(vi.getTimerCount()).toBe(0);
});
