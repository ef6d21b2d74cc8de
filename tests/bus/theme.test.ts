/*
 * Tests watchTheme against a played settings portal, and without one. The portal joins the bus
 * before the services ask, answers the first reading, and then announces changes, which should
 * come out through `emit`.
 */
import { Variant } from '@jellybrick/dbus-next';
import { expect, test, vi } from 'vitest';
import { createDesktopServices } from '../../core/shell/thread/bus';
import { joinDesktop, makeObject } from './support/desktopPart';

const SETTING = ['org.freedesktop.appearance', 'color-scheme'];
const number = (value: number) => new Variant('u', value);

test('tells whether the user prefers dark colours, and when that changes', async () => {
  // Answers for this one setting only. The value sits in a variant within a variant, the form in
  // which the portal's Read gives it.
  const settings = makeObject(
    '/org/freedesktop/portal/desktop',
    'org.freedesktop.portal.Settings',
    (method, args) =>
      method === 'Read' && args.join() === SETTING.join() ? ['v', [new Variant('v', number(1))]] : undefined,
  );
  const portal = await joinDesktop('org.freedesktop.portal.Desktop', settings);
  const emit = vi.fn();
  const services = createDesktopServices(emit);
  expect(await services.watchTheme()).toBe(true);

  const change = (section: string, setting: string, value: number) =>
    portal.announce(settings, 'SettingChanged', ['ssv', [section, setting, number(value)]]);
  // These two must be ignored: the right section with another setting, then the right setting in
  // another section.
  change('org.freedesktop.appearance', 'contrast', 1);
  change('org.example.other', 'color-scheme', 1);
  // Only 1 means dark, so 2, 1, 0 must be reported as false, true, false.
  for (const scheme of [2, 1, 0]) change('org.freedesktop.appearance', 'color-scheme', scheme);
  await expect.poll(() => emit).toHaveBeenCalledTimes(3);
  // Exactly three calls: the value that was read at the start is not reported as a change.
  expect(emit.mock.calls.map(([, { isDark }]) => isDark)).toEqual([false, true, false]);

  await services.close();
  portal.close();
});

test('takes a desktop that does not tell for a light one', async () => {
  const services = createDesktopServices(vi.fn());
  expect(await services.watchTheme()).toBe(false);
  await services.close();
});
