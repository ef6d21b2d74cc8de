/*
 * Mounts `WidgetFrame` over a fake core and checks what it shows, what it asks of the core and
 * what it posts into the iframe. `show` renders the frame and waits for its instance.
 * `playDocument` then speaks in place of the widget: `say` sends messages as if from the iframe,
 * and `heard` gathers what the page posts back. It is bound to the iframe of that moment, so it
 * has to follow `show`, and has to be called again once the frame has been replaced.
 */
import { ThemeProvider } from '@mui/material/styles';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { ResultEnvelope } from '../../../common/types/result';
import type { InstanceSummary, WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { useWidgetStore } from '../../store/widgets';
import { PROBE_THEMES } from '../../theme/widgetThemes';
import { takeHomeless } from '../../ui/latePanel/EarlyWords';
import { ENTER } from '../../ui/latePanel/keySigns';
import { type ConfirmEvent, subscribeNotify } from '../../ui/notify/notify';
import { DEFAULT_SHORTCUTS } from '../../utils/shortcuts/defaultShortcuts';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import type { WidgetFrameProps } from './frameTypes';
import { WidgetFrame } from './WidgetFrame';

const stored = { createdAt: 1, updatedAt: 1, isDeleted: false, deletedAt: null };
const INSTANCE: InstanceSummary = {
  ...stored,
  id: 'i',
  widgetId: 'w',
  name: '家用',
  recordCount: 0,
  notes: [],
};
/**
 * Approved, with no host waiting for a yes, so by default the frame runs without a banner. An
 * override replaces a whole property, which is why tests that change permissions spread
 * `WIDGET.manifest` first.
 */
const WIDGET: WidgetSummary = {
  ...stored,
  id: 'w',
  name: '账本',
  source: 'import',
  storeId: null,
  pinned: true,
  manifestError: null,
  pendingApproval: false,
  network: { hosts: [], pending: [], declined: false },
  manifest: {
    name: '账本',
    description: '',
    help: '',
    icon: '',
    sdkVersion: 1,
    sizes: [],
    libs: [],
    data: {},
    imports: [],
    permissions: ['notes:read'],
    network: [],
  },
};

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

const frame = () => document.querySelector('iframe');

async function show(props: Partial<WidgetFrameProps> = {}, widget: Partial<WidgetSummary> = {}) {
  // What the core answers at present. The handler copies it on each request, so `change` can alter
  // it and the page still receives a new object.
  const now = { widget: { ...WIDGET, ...widget }, instance: INSTANCE };
  // Calls to the core stay open until a test resolves them here, so it can answer the second
  // before the first, or answer after the frame has changed.
  const calls: ((answer: ResultEnvelope<unknown>) => void)[] = [];
  const core = startFakeCore({
    'widget:list': () => ({ success: true, data: [] }),
    'widget:instance-get': () => ({ success: true, data: { ...now } }),
    'widget:rpc': () => new Promise((resolve) => calls.push(resolve)),
    // The page's own list doesn't hold this note, as during a search.
    'note:get-all': () => ({
      success: true,
      data: { notes: [noteRecord({ id: 12 })], pagination: { page: 1, limit: 1, total: 1, totalPages: 1 } },
    }),
    'app:open-view': () => ({ success: true }),
  });
  const draw = (mode: 'light' | 'dark') => (
    <ThemeProvider theme={PROBE_THEMES[mode]}>
      <WidgetFrame instanceId="i" {...props} />
    </ThemeProvider>
  );
  const { rerender } = render(draw('light'));
  // The first render can't know the instance yet, so there must be no iframe. The empty `act`
  // below lets the core's answer arrive.
  expect(frame()).toBeNull();
  await act(async () => {});
  const change = (changes: Partial<typeof now>) => {
    Object.assign(now, changes);
    // The new array changes the widget store, which is what makes the frame read its instance
    // again.
    return act(async () => useWidgetStore.setState({ widgets: [] }));
  };
  return { core, calls, change, turnDark: () => rerender(draw('dark')) };
}

/** Speaks for the document that is shown now. */
function playDocument() {
  const source = frame()?.contentWindow;
  if (!source) throw new Error('There is no frame');
  const heard: unknown[] = [];
  // Nothing is really delivered to the iframe: the spy only records the messages, in order.
  vi.spyOn(source, 'postMessage').mockImplementation((message) => heard.push(message));
  const say = (message: object, from: Window = source) =>
    act(async () => {
      // The message is spread last, so a test can overwrite the mark, as the one with `__zezar:
      // '1'` does.
      window.dispatchEvent(new MessageEvent('message', { source: from, data: { __zezar: 1, ...message } }));
    });
  return { heard, say };
}

it('runs nothing before it is approved, or while its instance is deleted', async () => {
  const { change } = await show({}, { pendingApproval: true });
  expect(screen.getByRole('alert').textContent).toContain('它申请的权限：notes:read');
  expect(frame()).toBeNull();
  await change({ widget: WIDGET });
  expect(frame()?.getAttribute('sandbox')).toBe('allow-scripts allow-forms');
  await change({ instance: { ...INSTANCE, isDeleted: true } });
  expect([frame(), screen.getByRole('button').textContent]).toEqual([null, '恢复实例']);
});

it('asks about the network, and starts anew once it is allowed', async () => {
  const { change } = await show({}, { network: { hosts: ['a.org'], pending: ['a.org'], declined: false } });
  // A pending host doesn't keep the widget from running, so this is already an iframe. The last
  // line compares elements, so a yes must mount another one.
  const waiting = frame();
  expect(screen.getByRole('alert').textContent).toContain('「账本」想访问网络：a.org。它也能读取');
  await change({ widget: WIDGET });
  expect(screen.queryByRole('alert')).toBeNull();
  expect(frame()).not.toBe(waiting);
});

it.each([
  ['page', ['允许']],
  ['note', []],
] as const)(
  'lets a refusal of the network be taken back only on the own page: %s',
  async (surface, buttons) => {
    await show({ surface }, { network: { hosts: ['a.org'], pending: ['a.org'], declined: true } });
    expect(screen.queryAllByRole('button').map(({ textContent }) => textContent)).toEqual(buttons);
  },
);

it('tells a running document of a new theme and keeps it', async () => {
  const { turnDark } = await show();
  // Both are compared after the theme has changed: a new element or a new address would mean that
  // the widget had lost its state.
  const [running, address] = [frame(), frame()?.src];
  const { heard, say } = playDocument();
  await say({ type: 'ready' });
  turnDark();
  expect(frame()).toBe(running);
  expect(frame()?.src).toBe(address);
  // `ready` brings `init` and a first `env`, and turning dark adds one more. The lengths of the
  // arrays must match too, so a fourth message would fail.
  expect(heard).toMatchObject([
    { type: 'init', env: { instanceName: '家用', theme: 'light' } },
    { event: 'env' },
    { event: 'env', payload: { theme: 'dark' } },
  ]);
});

it('stops a widget that never stops talking, says which one, and runs it again when asked', async () => {
  await show();
  const source = frame()?.contentWindow;
  // All 5000 arrive in one synchronous step. They are plain strings without the mark, so even
  // messages that the protocol doesn't know count towards the flood.
  act(() => {
    for (let count = 0; count < 5000; count += 1)
      window.dispatchEvent(new MessageEvent('message', { source, data: 'again' }));
  });
  expect(frame()).toBeNull();
  expect(screen.getByRole('alert').textContent).toContain('「账本」不停地发送消息');
  // The address is the same as before. Only the restart count in the key brings a new document,
  // with the flood forgotten.
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '重新运行' })));
  expect(frame()).not.toBeNull();
});

it('calls the core for its own frame alone, and answers into no newer document', async () => {
  const { core, calls, change } = await show({ surface: 'page' });
  const first = playDocument();
  // The instance named here is only what the widget claims. The calls expected below carry `i`,
  // which the host gave to the frame.
  const call = { type: 'rpc', id: 1, method: 'data.get', instanceId: 'other' };
  // This one comes from the page's own window and the next bears a string as its mark, so neither
  // reaches the core. The two after them do, hence `Array(2)`.
  await first.say(call, window);
  await first.say({ ...call, __zezar: '1' });
  await first.say(call);
  await first.say({ ...call, id: 2 });
  expect(core.asked('widget:rpc')).toEqual(Array(2).fill(['i', 'data.get', {}, { placement: 'page' }]));
  // Answers the second call first: the id 2 must come back with it. The empty error text is
  // replaced by a general one, while the code is passed on.
  await act(async () => calls[1]?.({ success: false, error: '', code: 'TOO_MANY' }));
  expect(first.heard).toMatchObject([{ id: 2, error: { message: '调用失败', code: 'TOO_MANY' } }]);

  // A later `updatedAt` brings a new document while the first call is still open. Its answer must
  // not reach the new one, which could have given the same id to a call of its own.
  await change({ widget: { ...WIDGET, updatedAt: 2 } });
  const second = playDocument();
  await act(async () => calls[0]?.({ success: true, data: 'late' }));
  expect(second.heard).toEqual([]);
});

// Each row holds the surface, the call, the one answer expected and the notices that the user
// sees. The fake core has only note 12, so opening 9 gives false. A toast of 400 characters is cut
// to 300. On `probe` a question is answered with no and a toast with yes, but neither is shown.
it.each([
  ['note', { method: 7 }, { error: { code: 'INVALID' } }, []],
  ['note', { method: 'ui.dance' }, { error: { code: 'UNKNOWN_METHOD' } }, []],
  ['note', { method: 'ui.openNote', params: { id: 9 } }, { result: false }, []],
  ['note', { method: 'ui.openNote', params: { id: 12 } }, { result: true }, []],
  [
    'note',
    { method: 'ui.toast', params: { message: 'x'.repeat(400) } },
    { result: true },
    [{ severity: 'info', message: 'x'.repeat(300) }],
  ],
  ['probe', { method: 'ui.confirm' }, { result: false }, []],
  ['probe', { method: 'ui.toast', params: { message: 'x' } }, { result: true }, []],
] as const)('on the surface %s it answers %j itself', async (surface, call, answer, notices) => {
  const shown: unknown[] = [];
  const stop = subscribeNotify((notice) => shown.push(notice));
  await show({ surface });
  const { heard, say } = playDocument();
  await say({ type: 'rpc', id: 1, ...call });
  stop();
  expect({ heard, shown }).toMatchObject({ heard: [answer], shown: notices });
});

it('passes on the keys that open something in the page, and only while the user is in the widget', async () => {
  await shortcutManager.initialize(DEFAULT_SHORTCUTS);
  await show();
  const { say } = playDocument();
  const heard: string[] = [];
  const hear = ({ key }: KeyboardEvent) => heard.push(key);
  document.addEventListener('keydown', hear);
  onTestFinished(() => document.removeEventListener('keydown', hear));
  const held = { code: '', ctrlKey: true, shiftKey: false, altKey: false, metaKey: false };
  const press = (key: string) => say({ type: 'key', press: { ...held, key } });
  // The frame has no focus yet, so this `k` is dropped. Once it has, only `k` of the three keys
  // arrives as a keydown in the page.
  await press('k');
  frame()?.focus();
  for (const key of ['q', 's', 'k']) await press(key);
  expect(heard).toEqual(['k']);
  // Focused again, so that the last `k` can be held back only because the command center is off,
  // and not for want of focus.
  frame()?.focus();
  useStore.getState().setAiCommandCenterEnabled(false);
  // The store outlives the test, so the setting has to be put back for those that follow.
  onTestFinished(() => useStore.getState().setAiCommandCenterEnabled(true));
  await press('k');
  expect(heard).toEqual(['k']);
});

it('types what the program has kept from the widget after a key, and nothing that the widget sends', async () => {
  await shortcutManager.initialize(DEFAULT_SHORTCUTS);
  await show();
  const { say } = playDocument();
  const openLine = () => {
    const { port1, port2 } = new MessageChannel();
    onTestFinished(() => port1.close());
    const source = frame()?.contentWindow;
    // Hands one end of a channel to the page in the iframe's name. The test keeps the other end
    // and types through it.
    window.dispatchEvent(new MessageEvent('message', { source, data: 'words', ports: [port2] }));
    return port1;
  };
  // The order counts: the page listens to the first line it is given and ignores the later one.
  const [own, forged] = [openLine(), openLine()];
  frame()?.focus();
  await say({ type: 'key', press: { key: 'k', ctrlKey: true } });
  // Sent before the real words, so it would stand in front of them if the page listened to it.
  // Ports deliver later, hence the waiting below.
  forged.postMessage('forged');
  own.postMessage('one\ntwo');
  await vi.waitFor(() => expect(takeHomeless()).toBe(`one${ENTER}two`));
});

it('holds the height within its limits, and keeps the last 20 errors', async () => {
  const onFixRequest = vi.fn();
  await show({ onFixRequest });
  const { say } = playDocument();
  // Default limits apply: 20 is raised to 60 and 5000 lowered to 900. `NaN` is ignored, so the
  // height stays at 900.
  for (const [height, shown] of [
    [20, '60px'],
    [5000, '900px'],
    [Number.NaN, '900px'],
  ]) {
    await say({ type: 'resize', height });
    expect(frame()?.style.height).toBe(shown);
  }
  // With 21 errors the first one falls out: the count stays at 20 and the list begins with the
  // second.
  for (let count = 1; count <= 21; count++) await say({ type: 'error', message: `错 ${count}` });
  expect(screen.getByRole('alert').textContent).toContain('组件出错：错 21详情（20）');
  fireEvent.click(screen.getByText('让 AI 修复'));
  expect(onFixRequest.mock.lastCall?.[0][0]).toMatchObject({ message: '错 2' });
});

it('keeps the room that the widget took last, until it has drawn itself again', async () => {
  await show();
  await playDocument().say({ type: 'resize', height: 234 });
  // Ends the component and its state. The 234 survives because heights are kept outside it, by
  // instance and surface.
  cleanup();
  await show();
  expect(frame()?.style.height).toBe('234px');
  await playDocument().say({ type: 'resize', height: 120 });
  expect(frame()?.style.height).toBe('120px');
});

it('sends the core nothing but JSON', async () => {
  const { core } = await show();
  const { heard, say } = playDocument();
  const call = { type: 'rpc', id: 1, method: 'state.set' };
  // Wraps 1 in as many lists as asked: `nest(2)` is `[[1]]`.
  const nest = (levels: number) =>
    Array(levels)
      .fill(1)
      .reduce((inner) => [inner], 1);
  // Two lists for each level, and a number of values with 27 digits.
  const doubled = Array(90)
    .fill(1)
    .reduce((inner) => [inner, inner], 1);
  // Small to build, but impossible or far too large to write as JSON: `JSON.stringify` throws on a
  // BigInt, `doubled` reuses the same lists but would be written out in full, and `Array(1e9)` has
  // a length without elements.
  const values = [1n, nest(101), nest(20_000), doubled, Array(1e9), new Float64Array(1e6)];
  for (const value of values) await say({ ...call, params: { value } });
  expect(heard).toMatchObject(values.map(() => ({ error: { code: 'INVALID_PARAMS' } })));
  // These do pass, in the form that JSON gives them: a date as its ISO string, a typed array as an
  // object with its indexes as keys.
  await say({ ...call, params: { value: [new Date(0), new Float32Array(1)] } });
  expect(core.asked('widget:rpc').map(([, , params]) => params)).toEqual([
    { value: ['1970-01-01T00:00:00.000Z', { 0: 0 }] },
  ]);
});

it.each([
  ['any host', ['notes:write'], 'b.org', true],
  ['no strange host once it can read', ['notes:write', 'todos:read'], 'b.org', false],
  ['none that still waits for a yes', ['notes:write', 'todos:read'], 'c.org', false],
  ['those that were allowed', ['notes:write', 'todos:read'], 'www.a.org', true],
] as const)('lets a widget write pictures from %s', async (_, permissions, host, isWritten) => {
  const network = { hosts: ['*.a.org', 'c.org'], pending: ['c.org'], declined: true };
  const { core } = await show({}, { manifest: { ...WIDGET.manifest, permissions }, network });
  const { heard, say } = playDocument();
  const params = { content: `<img src="https://${host}/?words">` };
  await say({ type: 'rpc', id: 1, method: 'notes.create', params });
  // Either the core is asked or the widget is refused, so the sum reaches 1 in both cases and the
  // wait ends.
  await expect.poll(() => core.asked('widget:rpc').length + heard.length).toBe(1);
  expect(heard).toMatchObject(isWritten ? [] : [{ error: { code: 'NET_HOST_NOT_ALLOWED' } }]);
});

it('lets a note keep the web pictures that it has', async () => {
  const { core, calls } = await show(
    {},
    { manifest: { ...WIDGET.manifest, permissions: ['notes:read', 'notes:write'] } },
  );
  const { say } = playDocument();
  const content = '![](https://b.org/1)';
  await say({ type: 'rpc', id: 1, method: 'notes.update', params: { id: 5, content: `${content} more` } });
  await expect.poll(() => calls).toHaveLength(1);
  // The update is held until the note's present content has been read. The picture from `b.org` is
  // already in it, so the update goes through although that host was never allowed.
  await act(async () => calls[0]?.({ success: true, data: { content } }));
  expect(core.asked('widget:rpc').map(([, method]) => method)).toEqual(['notes.get', 'notes.update']);
});

it('asks one question at a time, and holds the next one back after a "no"', async () => {
  vi.useFakeTimers();
  const questions: ConfirmEvent[] = [];
  const stop = subscribeNotify((notice) => notice.type === 'confirm' && questions.push(notice));
  onTestFinished(() => {
    stop();
    vi.useRealTimers();
  });
  await show();
  const { heard, say } = playDocument();
  const ask = (id: number) => say({ type: 'rpc', id, method: 'ui.confirm', params: { message: `${id}` } });
  // Answers the newest question on show, whichever call it belongs to.
  const answer = (isConfirmed: boolean) => act(async () => questions.at(-1)?.resolve(isConfirmed));
  await ask(1);
  // The first question is still open, so this one gets a no at once and is never shown.
  await ask(2);
  expect(heard).toMatchObject([{ id: 2, result: false }]);
  await answer(true);
  // After a yes the next question is shown immediately. After the no that follows, the fourth has
  // to wait until 3000 ms have passed.
  await ask(3);
  await answer(false);
  await ask(4);
  expect(questions.map(({ message }) => message)).toEqual(['1', '3']);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  await answer(false);
  await ask(5);
  // Unmounts while the fifth question is still held back. It must not appear later for a widget
  // that is gone.
  cleanup();
  await vi.advanceTimersByTimeAsync(3000);
  expect(questions.map(({ message }) => message)).toEqual(['1', '3', '4']);
});
