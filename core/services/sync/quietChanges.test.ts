/*
 * Follows a change made with updateQuietly, which leaves the time of the note alone, from one
 * computer to another. setUp brings both to the same text and then changes it on the first; the
 * tests sync in different orders, with a rival change, or after a move to an empty root. Since the
 * times are equal, they can't tell which text is newer.
 */
import { expect, it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { forgetSyncState } from './stateFiles';
import { createDevice, syncInTurn, type TestDevice } from './testDevices';

const dav = useWebDav(WEBDAV_SERVERS[0]);
const TEXT = '见 [[甲]]\n二\n三';
const FOLLOWED = TEXT.replace('甲', '乙');

/** Links that have followed a title leave the time of their note as it is, and reach the other computer all the same. */
async function setUp(name: string) {
  // The second computer is "m", and the first is called "a" or "z". A result that hung on the
  // order of names would fail in one of the two cases.
  const [a, b] = [await createDevice(name, dav.account), await createDevice('m', dav.account)];
  a.write('n', { title: '目录', content: TEXT });
  await syncInTurn(a, b);
  const { updated_at } = a.note('n');
  a.notes.updateQuietly(a.note('n').id, FOLLOWED);
  return { a, b, updated_at };
}

const textsOf = (...devices: readonly TestDevice[]) => devices.map((device) => device.note('n').content);

it.each(['a', 'z'])(
  'brings it to the other computer, which keeps nothing of it as a version (%s)',
  async (name) => {
    const { a, b, updated_at } = await setUp(name);
    await syncInTurn(b, a);
    expect(textsOf(a, b)).toEqual([FOLLOWED, FOLLOWED]);
    for (const device of [a, b]) {
      expect(device.note('n').updated_at).toBe(updated_at);
      expect(device.versions('n')).toEqual([]);
    }
  },
);

it.each(['a', 'z'])('never puts it in the place of what was written elsewhere (%s)', async (name) => {
  const { a, b } = await setUp(name);
  b.write('n', { content: `${TEXT}\n四` });
  await syncInTurn(a, b);
  // The followed link and the added line must both be there, on both computers.
  expect(textsOf(a, b)).toEqual(Array(2).fill(`${FOLLOWED}\n四`));
});

it.each([
  ['a', 0],
  ['z', 0],
  ['a', 1],
  ['z', 1],
])('brings it along when the account moves before it was sent (%s, %i)', async (name, first) => {
  const { a, b } = await setUp(name);
  // When b goes first, the old text is on the new root before a arrives with the followed one.
  const devices = first === 0 ? [a, b] : [b, a];
  for (const device of devices) {
    // Without its sync state and with a new root, the computer has to meet the other one afresh.
    forgetSyncState(device.folder);
    device.restart({ rootPath: '/New/' });
  }
  await syncInTurn(...devices);
  expect(textsOf(a, b)).toEqual([FOLLOWED, FOLLOWED]);
});
