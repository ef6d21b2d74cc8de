import { statSync } from 'node:fs';
import { expect, it } from 'vitest';
import { useBuiltWorker } from '../../tests/support/buildWorker';
import { ChangeLogDAO } from './ChangeLogDAO';
import { DatabaseUpkeep } from './DatabaseUpkeep';
import { DatabaseRewrite } from './database/DatabaseRewrite';
import { useTestDatabase } from './testDatabase';

const rewriteScript = useBuiltWorker('core/dao/database/rewriteProcess.ts');
const manager = useTestDatabase();
const log = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });
const TEXT = '长'.repeat(20_000);

/** As an earlier edition left them: with a copy for each save. */
function addOldEntries(): void {
  const insert = manager
    .getDatabase()
    .prepare(
      "INSERT INTO changes (entity_type, entity_id, operation, change_data) VALUES ('note', ?, 'update', ?)",
    );
  for (let save = 0; save < 50; save++) {
    for (const id of ['n-1', 'n-2']) insert.run(id, JSON.stringify({ sync_id: id, content: save + TEXT }));
  }
}

function readSize(): number {
  manager.getDatabase().pragma('wal_checkpoint(TRUNCATE)');
  return statSync(manager.getDatabasePath() ?? '').size;
}

it.each(['this', 'an earlier'])(
  'empties all copies but the latest, and gives back the room of %s edition',
  async (edition) => {
    if (edition !== 'this') manager.getDatabase().exec('PRAGMA auto_vacuum = NONE; VACUUM');
    addOldEntries();
    const before = readSize();

    // A kill between two steps takes only the object with it.
    while (new DatabaseUpkeep(manager).step()) expect(log.getStats().total).toBe(100);
    const upkeep = new DatabaseUpkeep(manager);
    while (upkeep.step());
    expect(upkeep.needsRewrite()).toBe(edition !== 'this');
    if (upkeep.needsRewrite()) await new DatabaseRewrite(manager.getDatabase(), rewriteScript).result;
    expect(upkeep.needsRewrite()).toBe(false);

    const history = log.getEntityHistory('note', 'n-1', 100);
    expect(history.map((entry) => entry.change_data !== null)).toEqual([true, ...Array(49).fill(false)]);
    expect(history[0]?.change_data).toMatchObject({ content: 49 + TEXT });
    expect(before).toBeGreaterThan(5_000_000);
    expect(readSize()).toBeLessThan(1_000_000);
    expect(manager.checkIntegrity('integrity_check')).toMatchObject({ ok: true });

    log.logChange('note', 'n-1', 'delete', { sync_id: 'n-1' });
    expect(log.getEntityHistory('note', 'n-1', 2)).toMatchObject([
      { change_data: {} },
      { change_data: null },
    ]);
  },
);
