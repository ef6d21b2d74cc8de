/*
 * Lets two devices change the same setting between passes and checks that both end with the same
 * joined value, against each kind of test server. The devices share one account and meet only
 * through its server, so the order of the passes decides who uploads first and who has to merge. A
 * proxy in between records writes and can make a chosen request fail.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { describe, expect, it } from 'vitest';
import type { SettingValue } from '../../../common/types/system/setting';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { DEFAULT_SHORTCUTS } from '../../utils/shortcutUtils';
import { createDevice, syncInTurn, type TestDevice } from './testDevices';

describe.each(WEBDAV_SERVERS)('through %s', (kind) => {
  const dav = useWebDav(kind);

  const shapes = (...ids: string[]) => ids.map((id) => ({ id, status: 'unpublished', elements: [] }));
  const withKey = (table: object, id: string, currentKey: string) => ({
    ...table,
    [id]: { ...DEFAULT_SHORTCUTS[id], currentKey },
  });
  // Each table departs from the defaults in a single entry, so with nothing stored before, the
  // join must keep both F9 keys.
  const [firstId = '', secondId = ''] = Object.keys(DEFAULT_SHORTCUTS);
  const firstChanged = withKey(DEFAULT_SHORTCUTS, firstId, 'F9');
  const secondChanged = withKey(DEFAULT_SHORTCUTS, secondId, 'F9');

  // Lists keep additions, removals and moves of both sides: in the tools case one device puts b
  // before a, the other drops c, and the result has both changes. A plain value can't be joined,
  // so the later `c c` wins.
  it.each<[string, key: string, before: SettingValue, a: SettingValue, b: SettingValue, both: SettingValue]>([
    [
      'a first shortcut each',
      'shortcuts',
      null,
      firstChanged,
      secondChanged,
      withKey(firstChanged, secondId, 'F9'),
    ],
    [
      'shapes',
      'whiteboardLibrary',
      shapes('1'),
      shapes('2', '3', '1'),
      shapes('4', '1'),
      shapes('2', '3', '4', '1'),
    ],
    [
      'first shapes',
      'whiteboardLibrary',
      null,
      shapes('1', '2', '3'),
      shapes('4'),
      shapes('1', '2', '3', '4'),
    ],
    [
      'tools',
      'toolbarOrder',
      ['a', '|', 'b', '|', 'c'],
      ['b', 'a', '|', '|', 'c'],
      ['a', '|', 'b', '|'],
      ['b', 'a', '|', '|'],
    ],
    ['tags', 'clipper_default_tags', '剪藏', '剪藏,甲', '乙', '甲,乙'],
    ['one value', 'userName', 'a', 'b b', 'c c', 'c c'],
  ])('joins what both have changed of %s', async (_, key, before, here, there, both) => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    const set = ({ settings }: TestDevice, value: SettingValue) =>
      settings.set(key, value, typeof value === 'string' ? 'string' : 'json');
    if (before !== null) set(a, before);
    await syncInTurn(a, b);
    set(a, here);
    await sleep(1001); // The stored times are whole seconds.
    set(b, there);
    await a.sync();
    await b.sync();
    // The first pass uploads the change of a, the second joins it with that of b, and only this
    // third one brings the result back to a.
    await a.sync();
    expect([a, b].map(({ settings }) => settings.get(key)?.value)).toEqual([both, both]);
    await b.sync();
    dav.proxy.reset();
    await syncInTurn(a, b);
    // A settled state must cause no uploads, or the devices would go on answering each other's
    // writes.
    expect(dav.proxy.writes()).toEqual([]);
  });

  it('does not take for its own change what a pass brought that broke off', async () => {
    const account = { ...dav.account, retryAttempts: 1 };
    const [a, b] = [await createDevice('a', account), await createDevice('b', account)];
    const set = ({ settings }: TestDevice, fields: object) =>
      settings.set(
        'pluginShortcuts',
        { ...Object(settings.get('pluginShortcuts')?.value), ...fields },
        'json',
      );
    set(a, { there: 0, here: 0 });
    await syncInTurn(a, b);
    set(a, { there: 1 });
    await a.sync();
    set(b, { here: 1 });
    // The pass of b breaks off while it publishes the settings, after a has already uploaded
    // `there: 1`.
    dav.proxy.fail({ method: 'MOVE', path: /settings/ }, 500);
    expect((await b.engine.performSync()).errors).toBe(1);
    set(a, { there: 2 });
    await a.sync();
    await sleep(1001);
    // This table is the newer one as a whole. If b took the `there: 1` it was brought for its own
    // change, that would beat the `there: 2` of a.
    set(b, { here: 2 });
    await syncInTurn(b, a);
    for (const { settings } of [a, b]) {
      expect(settings.get('pluginShortcuts')?.value).toEqual({ there: 2, here: 2 });
    }
  });
});
