import { expect, it } from 'vitest';
import { DAY_MS } from '../../../../../common/durations';
import { calculateTodosHash } from '../../utils/hash';
import { EngineLog } from '../EngineLog';
import { listEntry } from '../manifest/localManifest';
import { NO_TODO_TIME } from '../manifest/manifest';
import { mergedTodosEntry } from './todos';

const NOW = 1_700_000_000_000;

// In the fourth row the server's NOW + 5 is the latest time but the list differs, so the result is
// one more, NOW + 6. In the third, one more would be NOW - 4, and the clock's NOW wins.
it.each([
  ['the latest change', NOW - 5, NOW - 9, false, NOW - 5],
  ["the server's time for the same list", NOW - 9, NOW - 5, true, NOW - 5],
  ['now for a changed list of old todos', NOW - 9, NOW - 5, false, NOW],
  ["a time after the server's", NOW - 9, NOW + 5, false, NOW + 6],
  ['at most a day ahead', NOW, NOW + 3 * DAY_MS, false, NOW + DAY_MS],
  ['an old time for a list without any', 0, 0, false, NO_TODO_TIME],
])('dates a merged list: %s', (_, updated_at, remoteTime, isSame, t) => {
  const uploadedTodos = [{ id: '1', updated_at }];
  const h = calculateTodosHash(uploadedTodos);
  const pass = { now: () => NOW, deviceId: 'a', log: new EngineLog(null, Date.now) };
  // 'other' equals no computed fingerprint, so the list counts as changed.
  const remoteEntry = listEntry(remoteTime, isSame ? h : 'other');
  expect(mergedTodosEntry(pass, { uploadedTodos, remoteEntry })).toMatchObject({ t, h, dev: 'a' });
});
