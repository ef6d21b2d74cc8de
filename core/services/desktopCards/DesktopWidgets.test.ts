/*
 * Checks the pinned desktop cards through DesktopWidgets, on a recording shell in place of a real
 * desktop, with settings and widgets from one test database. The function launch builds the shell,
 * the window manager and the service anew over the same stored settings. Calling it again within a
 * test therefore stands for a restart: what the second service knows of its cards comes from the
 * stored list. Timers are faked before each launch, so polling and delays move on only through
 * wait.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { SettingDAO } from '../../dao/SettingDAO';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { useWidgets } from '../widgets/testWidgets';
import { WindowManager } from '../windows/WindowManager';
import { resolveSize, visibleBounds } from './cardPlaces';
import { DesktopWidgets } from './DesktopWidgets';

const world = useWidgets();
const TAGS = 'home:tags';
let recording: RecordingShell;
let settings: SettingDAO;
let windowManager: WindowManager;
let cards: DesktopWidgets;

function launch(): void {
  recording = createRecordingShell('/nowhere');
  const { shell } = recording;
  settings = new SettingDAO(world.manager);
  windowManager = new WindowManager({ getSetting: vi.fn(), getAllSettings: vi.fn() }, { shell });
  cards = new DesktopWidgets({ settings, windowManager, widgets: world.service, shell });
}

beforeEach(() => {
  vi.useFakeTimers();
  launch();
});
afterEach(() => vi.restoreAllMocks());

const keys = () => cards.list().map(({ key }) => key);
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * Looks the window up at each call, since a new size or a put-back gives the same key another
 * window.
 */
function windowOf(key: string) {
  const window = windowManager.widgetWindows.get(key);
  if (!window) throw new Error(`${key} has no window`);
  return window;
}

describe('pinning', () => {
  it('places the card once, and only brings it forward the second time', async () => {
    expect(await cards.pin({ cardId: 'tags' })).toEqual({ pinned: true, size: 'compact', key: TAGS });
    expect(await cards.pin({ cardId: 'tags' })).toEqual({ reused: true, key: TAGS });
    // The card was added without a place. It has bounds here because the first opening saved where
    // the window landed.
    expect(cards.list()).toMatchObject([{ layer: 'desktop', bounds: { x: 1580, y: 76, width: 280 } }]);
  });

  it('stores nothing for what does not exist', async () => {
    const { instanceId } = world.add();
    world.service.deleteInstance(instanceId);
    // The empty id fails before any lookup, the unknown one because nothing is found, the last
    // because its instance was deleted.
    for (const id of ['', 'unknown', instanceId])
      await expect(cards.pin(id)).rejects.toThrow('组件实例不存在');
    // JSON.parse answers any, so the compiler lets through a card id that the check at run time
    // has to refuse.
    await expect(cards.pin(JSON.parse('{"cardId":"calendar"}'))).rejects.toThrow('没有这张首页卡片');
    expect(keys()).toEqual([]);
  });

  // No wanted size is among the declared ones here. A declared size that a card can have wins,
  // full alone ends as medium, and with nothing declared compact stays.
  it.each([
    ['compact', ['medium', 'full'], 'medium'],
    ['medium', ['full', 'compact'], 'compact'],
    ['compact', ['full'], 'medium'],
    ['compact', [], 'compact'],
  ] as const)('gives %s among %j the size %s', (wanted, declared, size) => {
    expect(resolveSize(wanted, declared)).toBe(size);
  });

  it.each([
    [1879, 1879],
    [1881, 1688],
    [Number.NaN, 1688],
  ])('puts a card that was at %d at %d', (x, placed) => {
    const bounds = { x, y: 10, width: 200, height: 90 };
    expect(visibleBounds({ size: 'compact', bounds }, recording.shell.screen, 6).x).toBe(placed);
  });
});

describe('the end of a window', () => {
  it('by the user removes the card', async () => {
    await cards.pin({ cardId: 'tags' });
    // Nothing is awaited before the check: the removal has to be stored by the time close returns.
    windowOf(TAGS).close();
    expect(keys()).toEqual([]);
  });

  it('by the system brings it back, without the focus', async () => {
    await cards.pin({ cardId: 'tags' });
    windowOf(TAGS).destroy();
    // Just the delay after which the card is put back. With a shorter wait windowOf would throw,
    // as there is no window yet.
    await wait(2000);
    expect([windowOf(TAGS).isVisible(), windowOf(TAGS).isFocused()]).toEqual([true, false]);
  });

  it('for another size keeps it', async () => {
    const { instanceId } = world.add({ sizes: ['compact', 'medium'] });
    await cards.pin(instanceId);
    await cards.setSize(instanceId, 'medium');
    expect(windowOf(instanceId).getSize()).toEqual([300, 460]);
    expect(cards.list()).toMatchObject([{ size: 'medium' }]);
  });

  it('by quitting keeps it for the next launch, where it was a moment ago', async () => {
    await cards.pin({ cardId: 'tags' });
    cards.setLayer(TAGS, 'top');
    windowOf(TAGS).setPosition(40, 50);
    await wait(10);
    // Has to come before the close: it saves a place that may still wait to be written, and keeps
    // the close from counting as a removal.
    cards.markQuitting();
    windowOf(TAGS).close();
    launch();
    expect(await cards.restoreAll()).toBe(1);
    expect([windowOf(TAGS).getPosition(), windowOf(TAGS).isAlwaysOnTop()]).toEqual([[40, 50], true]);
  });

  it('after a quit that was cancelled is the user’s again', async () => {
    await cards.pin({ cardId: 'tags' });
    cards.markQuitting();
    cards.cancelQuitting();
    windowOf(TAGS).close();
    expect(keys()).toEqual([]);
  });
});

it('comes back when it is minimised', async () => {
  await cards.pin({ cardId: 'tags' });
  windowOf(TAGS).minimize();
  await wait(10);
  expect(windowOf(TAGS).isMinimized()).toBe(false);
});

describe('the stored list', () => {
  it('takes over older entries and drops what is none', () => {
    settings.set(
      'desktop_widgets',
      JSON.stringify([7, { cardId: 'x' }, { cardId: 'tags', alwaysOnTop: true }]),
    );
    // No card has this key, yet the list is written back in its current form, which the next line
    // reads. The old alwaysOnTop has become the layer top.
    cards.unpin('nobody');
    expect(JSON.parse(String(settings.get('desktop_widgets')?.value))).toEqual([
      { cardId: 'tags', size: 'compact', layer: 'top', bounds: null, pinnedAt: 0 },
    ]);
    settings.set('desktop_widgets', '[{');
    expect(keys()).toEqual([]);
  });

  it('loses a card at launch only when its instance is gone, not when the database fails', async () => {
    const { instanceId } = world.add();
    settings.set(
      'desktop_widgets',
      JSON.stringify([{ instanceId }, { instanceId: 'gone' }, { cardId: 'tags' }]),
    );
    const fail = () => {
      throw new Error('disk I/O error');
    };
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // This failure carries no NOT_FOUND, so the first card stays pinned without being opened. The
    // second is really missing and loses its entry; only tags opens, hence the 1.
    vi.spyOn(world.service, 'getInstance').mockImplementationOnce(fail);
    expect(await cards.restoreAll()).toBe(1);
    // If a failed read passed for an empty list, pinning focus would store that card alone and
    // lose the other two.
    vi.spyOn(settings, 'get').mockImplementationOnce(fail);
    await expect(cards.pin({ cardId: 'focus' })).rejects.toThrow('disk I/O error');
    expect(keys()).toEqual([instanceId, TAGS]);
  });
});

it('widens the cards with the scale, and makes their windows as solid as was chosen', async () => {
  await cards.pin({ cardId: 'tags' });
  expect(cards.setAppearance({ scale: 1.2, opacity: -1, blur: true })).toMatchObject({
    opacity: 0.15,
    blur: false,
  });
  await wait(0);
  // The width was 280 before the new scale.
  expect(windowOf(TAGS).getSize()).toEqual([373, 220]);
  expect(recording.desktop.calls).toContainEqual(['changeWindowLook', windowOf(TAGS).id, { opacity: 0.23 }]);
});

it('tells a card that lets clicks through of the pointer, and takes the mouse from it when that leaves', async () => {
  await cards.pin({ cardId: 'tags' });
  const window = windowOf(TAGS);
  expect(cards.setMouseCapture(window, true)).toBe(false);
  cards.setAppearance({ clickThrough: true });
  // Spied on from here, so that the calls setAppearance has just made don't count.
  const send = vi.spyOn(window, 'send');
  const ignore = vi.spyOn(window, 'setIgnoreMouseEvents');
  recording.desktop.pointer = { x: 1590, y: 96 };
  // Time for several polls, 40 ms apart. The window stands at 1580, 76, so the pointer is at 10,
  // 20 within it; while it rests there, the page is told once.
  await wait(200);
  cards.setMouseCapture(window, true);
  recording.desktop.pointer = { x: 0, y: 0 };
  await wait(200);
  cards.setMouseCapture(window, true);
  expect(send.mock.calls.map(([, pointer]) => pointer)).toEqual([
    { inside: true, x: 10, y: 20 },
    { inside: false },
  ]);
  // False comes from the first capture, true from the poll that saw the pointer leave, and the
  // last true from the wish that came too late.
  expect(ignore.mock.calls.flat()).toEqual([false, true, true]);

  cards.setAppearance({ clickThrough: false });
  const getPointer = vi.spyOn(recording.desktop, 'getPointer');
  await wait(200);
  expect(getPointer).not.toHaveBeenCalled();
});
