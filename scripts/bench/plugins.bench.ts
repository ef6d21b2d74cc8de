/*
 * Measures two costs of plugins: writing to a storage that holds many keys against one with few,
 * and starting the program with five small plugins against none added. The first works on a
 * database without a window, the second starts the program in folders that are made once and used
 * in every round.
 */
import path from 'node:path';
import { PluginStorageDAO } from '../../core/dao/PluginStorageDAO';
import { PluginStorage } from '../../core/services/plugins/PluginStorage';
import { writePlugin } from '../../tests/support/pluginFolder';
import { compare } from './support/compare';
import { openEmptyDatabase } from './support/emptyDatabase';
import { makeNoteFolder } from './support/noteFolder';
import { startIn } from './support/timeWindow';

const WRITES = 200;

compare(`${WRITES} times setItem of a plugin with 1,000 keys, against one with ten`, {
  unit: 'µs',
  rounds: 15,
  prepare: async () => ({
    program: { name: '1,000 keys', measure: await writeAmong(1000) },
    baseline: { name: '10 keys', measure: await writeAmong(10) },
  }),
});

compare('The first window with five plugins', {
  unit: 'ms',
  rounds: 3,
  prepare: async () => {
    const folder = await makeNoteFolder(1);
    for (const id of ['a', 'b', 'c', 'd', 'e']) {
      // Each plugin registers a single command that does nothing, so the difference comes from
      // loading them.
      writePlugin(path.join(folder, 'plugins', id), `runtime.registerCommand({ id: '${id}' }, () => {});`);
    }
    return {
      program: { name: 'five plugins', measure: startIn(folder) },
      baseline: { name: 'none added', measure: startIn(await makeNoteFolder(1)) },
    };
  },
});

/**
 * Fills the storage once and returns the measurement, so the filling is not timed.
 */
async function writeAmong(keys: number): Promise<() => Promise<number>> {
  const { manager, folder } = await openEmptyDatabase();
  const storage = new PluginStorage('p', new PluginStorageDAO(manager), path.join(folder, 'p.json'));
  for (let key = 0; key < keys; key++) storage.setItem(`key ${key}`, { text: 'x'.repeat(100) });
  return async () => {
    const start = performance.now();
    // Key 5 exists on both sides, so the writes replace a value and the number of keys stays at
    // 1,000 or ten. The count changes the value with each write. The result is the time of all 200
    // writes together.
    for (let count = 0; count < WRITES; count++) storage.setItem('key 5', { count });
    return (performance.now() - start) * 1000;
  };
}
