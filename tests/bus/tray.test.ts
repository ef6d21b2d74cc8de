/*
 * Follows one tray icon through its life: asked for without a panel, registered, drawn, clicked,
 * changed and removed. The tests share `services`, `panel` and `registered` and build on each
 * other, so they must run in this order and none works alone. Calls from the panel go to the name
 * that was registered last, while `emit` is cleared before each test.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { Variant } from '@jellybrick/dbus-next';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { createDesktopServices } from '../../core/shell/thread/bus';
import type { Reply, SessionBus } from '../../core/shell/thread/bus/SessionBus';
import type { MenuEntry, TraySpec } from '../../core/shell/thread/protocol';
import { findMenuEntry, startPanel } from './support/panel';

const item = (id: number, label: string, more = {}): MenuEntry => ({
  ...{ type: 'item', id, label, isEnabled: true },
  ...more,
});
/**
 * Two pixels whose colour values all differ, so a swapped channel would show. They are given as
 * red, green, blue, alpha; the panel expects alpha first, so 1, 2, 3, 255 becomes 255, 1, 2, 3.
 */
const tray: TraySpec = {
  icon: { width: 2, height: 1, pixels: Uint8Array.of(1, 2, 3, 255, 4, 5, 6, 255) },
  toolTip: 'Zezar',
  menu: [
    item(11, '新建笔记', { accelerator: 'CmdOrCtrl+Shift+N' }),
    { type: 'separator' },
    item(12, 'a_b', { isEnabled: false, isChecked: true }),
    { type: 'submenu', label: 'More', entries: [item(13, 'Inside')] },
  ],
};

const registered: string[] = [];
const hear = (name: string) => registered.push(name);

const emit = vi.fn();
const services = createDesktopServices(emit);
let panel: SessionBus;
afterAll(async () => {
  await services.close();
  panel.close();
});
beforeEach(() => emit.mockClear());

const NO_DATA = new Variant('s', '');
/**
 * Looks the owner up at each call, so the helpers follow the icon when it registers again.
 */
const addressOf = (path: string, face: string) => ({ owner: registered.at(-1) ?? '', path, interface: face });
const clickIcon = () =>
  panel.call(addressOf('/StatusNotifierItem', 'org.kde.StatusNotifierItem'), 'Activate', ['ii', [0, 0]]);
const callMenu = (...call: [method: string, values: Reply]) =>
  panel.call(addressOf('/Menu', 'com.canonical.dbusmenu'), ...call);
const readMenu = async () => {
  // Asks from the root, 0, for all levels, -1, and with an empty list for all properties. The
  // first value of the answer, the layout's revision, is skipped.
  const [, root] = await callMenu('GetLayout', ['iias', [0, -1, []]]);
  return unwrap(root);
};

const findEntry = (label: string) => findMenuEntry(panel, registered.at(-1) ?? '', label);

/** Values without the types that they carry on the bus. */
function unwrap(value: unknown): unknown {
  if (value instanceof Variant) return unwrap(value.value);
  if (Array.isArray(value)) return value.map(unwrap);
  // A buffer stays whole; taken apart as an object, it would no longer equal the expected pixels.
  if (value === null || typeof value !== 'object' || Buffer.isBuffer(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, unwrap(inner)]));
}

test('is shown as soon as there is a panel that draws it', async () => {
  // Succeeds although no panel is there yet: the icon waits for one.
  expect(await services.showTray(tray)).toBe(true);
  expect(await services.isTrayShown()).toBe(false);
  // A panel that draws nothing: the icon registers with it, yet does not count as shown.
  const list = await startPanel(hear, false);
  await expect.poll(() => registered).toHaveLength(1);
  expect(await services.isTrayShown()).toBe(false);
  list.close();
  // Emptied so that the next wait sees the new registration and not this old one.
  registered.length = 0;

  panel = await startPanel(hear);
  await expect.poll(() => registered).toHaveLength(1);
  expect(await services.isTrayShown()).toBe(true);
});

test('gives the panel what it draws', async () => {
  const properties = addressOf('/StatusNotifierItem', 'org.freedesktop.DBus.Properties');
  const [icon] = await panel.call(properties, 'GetAll', ['s', ['org.kde.StatusNotifierItem']]);
  expect(unwrap(icon)).toMatchObject({
    IconPixmap: [[2, 1, Buffer.of(255, 1, 2, 3, 255, 4, 5, 6)]],
    ToolTip: ['', [], 'Zezar', ''],
    Menu: '/Menu',
  });

  // The menu gives its entries numbers of its own, so the tests accept any here and look entries
  // up by label where they need one.
  const id = expect.any(Number);
  const inside = [id, { label: 'Inside', enabled: true }, []];
  // Each node is a number, its properties and its children. An underscore marks the access key in
  // such a menu, so a_b has to arrive as a__b to be shown as written.
  expect(await readMenu()).toEqual([
    0,
    { 'children-display': 'submenu' },
    [
      [id, { label: '新建笔记', enabled: true, shortcut: [['Control', 'Shift', 'N']] }, []],
      [id, { type: 'separator' }, []],
      [id, { label: 'a__b', enabled: false, 'toggle-type': 'checkmark', 'toggle-state': 1 }, []],
      [id, { label: 'More', 'children-display': 'submenu' }, [inside]],
    ],
  ]);
});

test('reports clicks on the icon: two in quick succession are a double click', async () => {
  // The second click completes a pair and the third starts afresh: false, true, false.
  for (let click = 0; click < 3; click++) await clickIcon();
  // Longer than the time allowed for a double click. Otherwise the fourth click would pair with
  // the third and be reported as true.
  await sleep(450);
  await clickIcon();
  expect(emit.mock.calls.map(([, { isDouble }]) => isDouble)).toEqual([false, true, false, false]);
});

test('reports clicks in the menu, but none that was meant for an item of an earlier menu', async () => {
  // Taken before the menu changes, to be used afterwards like a click that was on its way.
  const old = await findEntry('新建笔记');
  await callMenu('Event', ['isvu', [old, 'clicked', NO_DATA, 0]]);
  expect(emit.mock.calls).toEqual([['menuItemClicked', { id: 11 }]]);

  await services.changeTray({ menu: [item(21, 'New')] });
  emit.mockClear();
  // Both clicks travel in one call. Were the old number given to the new item, 21 would be
  // reported twice.
  const clicks = [old, await findEntry('New')].map((id) => [id, 'clicked', NO_DATA, 0]);
  await callMenu('EventGroup', ['a(isvu)', [clicks]]);
  expect(emit.mock.calls).toEqual([['menuItemClicked', { id: 21 }]]);
});

test('comes back when the panel starts again, and goes when it is removed', async () => {
  panel.close();
  panel = await startPanel(hear);
  // One name from the first test and one from this restart.
  await expect.poll(() => registered).toHaveLength(2);

  await services.removeTray();
  await expect.poll(() => panel.hasOwner(registered[0] ?? '')).toBe(false);
  // A change after the removal must pass quietly; a rejection would fail the test.
  await services.changeTray({ toolTip: 'Nobody sees it' });
});
