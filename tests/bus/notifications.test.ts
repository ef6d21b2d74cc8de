/*
 * Tests notifications from both ends of the bus: the program's services on one side, a played
 * notification service on the other. The first test needs the bus without such a service, so the
 * played one joins only in the inner beforeAll. It records each message in `shown`, which the
 * tests share and which also supplies the message numbers.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { createDesktopServices } from '../../core/shell/thread/bus';
import type { SessionBus } from '../../core/shell/thread/bus/SessionBus';
import { joinDesktop, makeObject } from './support/desktopPart';

const NAME = 'org.freedesktop.Notifications';
const message = { title: 'Tom & Ann', body: 'a < b & <i>c</i>', isSilent: false };

const emit = vi.fn();
const services = createDesktopServices(emit);
afterAll(() => services.close());

test('answers false while nobody shows notifications', async () => {
  expect(await services.showNotification({ id: 1, ...message })).toBe(false);
});

describe('with a notification service', () => {
  // Read anew at each GetCapabilities call, so a test can take an ability away midway.
  let abilities = ['body', 'body-markup'];
  const shown: unknown[] = [];
  const service = makeObject('/org/freedesktop/Notifications', NAME, (method, args) => {
    if (method === 'GetCapabilities') return ['as', [abilities]];
    if (method !== 'Notify') return undefined;
    // The skipped places are the program's name, the number of a message to replace and the
    // actions.
    const [, , icon, title, body, , hints] = args;
    // push returns the new length, so the first message gets number 1 and number n is found at
    // shown[n - 1].
    return ['u', [shown.push({ icon, title, body, hints })]];
  });
  let desktop: SessionBus;
  beforeAll(async () => {
    desktop = await joinDesktop(NAME, service);
  });
  afterAll(() => desktop.close());

  test('shows a text as it is, whether the service reads markup or not', async () => {
    const options = { icon: '/opt/my notes/logo.png', isSilent: true };
    expect(await services.showNotification({ id: 1, ...message, ...options })).toBe(true);
    expect(shown.at(-1)).toMatchObject({
      icon: 'file:///opt/my%20notes/logo.png',
      title: 'Tom & Ann',
      body: 'a &lt; b &amp; &lt;i&gt;c&lt;/i&gt;',
      hints: { 'suppress-sound': { value: true } },
    });

    // Without body-markup the same text must arrive unescaped, which also shows that the abilities
    // are not remembered from the first message.
    abilities = ['body'];
    await services.showNotification({ id: 2, ...message });
    expect(shown.at(-1)).toEqual({ icon: '', title: 'Tom & Ann', body: message.body, hints: {} });
  });

  test('reports a click on its own message, by the number that the program gave it', async () => {
    await services.showNotification({ id: 41, ...message });
    await services.showNotification({ id: 42, ...message });
    // The last message has the number shown.length and the one before it one less: after two
    // messages from the test above, these are 3 and 4.
    const [earlier, latest] = [shown.length - 1, shown.length];
    // Once closed, the earlier message no longer counts, so the click on it below must be ignored.
    desktop.announce(service, 'NotificationClosed', ['uu', [earlier, 1]]);
    for (const [number, action] of [
      [earlier, 'default'],
      [900, 'default'], // of another program
      [latest, 'settings'],
      [latest, 'default'],
    ]) {
      desktop.announce(service, 'ActionInvoked', ['us', [number, action]]);
    }
    // The only click that counts is sent last. Signals of one sender arrive in order, so by now
    // the three others have been dealt with.
    await expect.poll(() => emit).toHaveBeenCalled();
    expect(emit.mock.calls).toEqual([['notificationClicked', { id: 42 }]]);
  });
});
