/*
 * Measures the first window with sync switched on and a server that hangs, against a folder
 * without sync. The configuration is a file in the user-data folder, so it has to be written
 * before the first start.
 */
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { startFaultyProxy } from '../../tests/support/peers/faultyProxy';
import { compare } from './support/compare';
import { makeNoteFolder } from './support/noteFolder';
import { startIn } from './support/timeWindow';

compare('The first window while the sync server never answers', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => {
    const silent = await startFaultyProxy('http://127.0.0.1/dav');
    // Holds for each request in all rounds, since one proxy serves the whole comparison.
    silent.fail({ times: Number.POSITIVE_INFINITY }, 'hang');
    const folder = await makeNoteFolder(1);
    const config = {
      enabled: true,
      baseUrl: silent.baseUrl,
      credentials: { username: 'me', password: 'pw' },
    };
    writeFileSync(path.join(folder, 'v3-sync-config.json'), JSON.stringify(config));
    return {
      program: { name: 'with sync', measure: startIn(folder) },
      baseline: { name: 'without', measure: startIn(await makeNoteFolder(1)) },
    };
  },
});
