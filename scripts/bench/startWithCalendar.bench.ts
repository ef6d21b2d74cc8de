/*
 * Measures whether a calendar server that accepts no question delays the first window. One folder
 * gets calendar settings that point to a hanging proxy, the other has none; both hold one note.
 */
import path from 'node:path';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { SettingDAO } from '../../core/dao/SettingDAO';
import { writeConfig } from '../../core/services/caldav/config';
import { startFaultyProxy } from '../../tests/support/peers/faultyProxy';
import { compare } from './support/compare';
import { makeNoteFolder } from './support/noteFolder';
import { startIn } from './support/timeWindow';

compare('The first window while the calendar server never answers', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => {
    const silent = await startFaultyProxy('http://127.0.0.1/todo/');
    // Without an end to the failures, a later round could get through to an answer.
    silent.fail({ times: Number.POSITIVE_INFINITY }, 'hang');
    const folder = await makeNoteFolder(1);
    const manager = new DatabaseManager();
    // The same path as in the note folder, so this opens the database that is already there.
    await manager.initialize(path.join(folder, 'database', 'zezar.db'));
    writeConfig(new SettingDAO(manager), {
      enabled: true,
      serverUrl: silent.baseUrl,
      calendarUrl: silent.baseUrl,
    });
    // The settings are complete and the database is let go before a program starts on this folder.
    manager.close();
    return {
      program: { name: 'with a calendar', measure: startIn(folder) },
      baseline: { name: 'without', measure: startIn(await makeNoteFolder(1)) },
    };
  },
});
