/*
 * Measures what the memory service costs: at the start of the program, in a search, when adding
 * and in an index run that finds nothing new. Apart from the first, the comparisons work without a
 * window, on a service from openMemory, which fills a database of its own with generated rows. The
 * baselines are plain reads of the tables, a smaller store or a start without the model.
 */
import path from 'node:path';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { vectorToBlob } from '../../core/dao/memories/vectorBlob';
import { HistoricalDataMigrationService } from '../../core/services/memory/HistoricalDataMigrationService';
import { TestMemory, USER } from '../../core/services/memory/testMemory';
import { cleanUpOnce } from '../../tests/support/cleanUp';
import { installModel } from '../../tests/support/models/ModelHub';
import { compare } from './support/compare';
import { makeNoteFolder } from './support/noteFolder';
import { startIn } from './support/timeWindow';
import { cpuTime } from './support/timeWork';

const ADDS = 5;
/**
 * 384 numbers from -0.5 up to 0.5, so the vectors point in random directions.
 */
const randomVector = () => Float32Array.from({ length: 384 }, () => Math.random() - 0.5);

compare('The first window with memory starting and 2,000 notes to index', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => {
    // Every measurement gets a new folder, as the notes of a used one could already be indexed.
    // Making the folder and installing the model come before the timed start.
    const start = (hasModel: boolean) => async () => {
      const folder = await makeNoteFolder(2000, undefined, { hoursApart: 1 });
      if (hasModel) installModel(folder);
      return startIn(folder)();
    };
    return {
      program: { name: 'with memory', measure: start(true) },
      baseline: { name: 'without', measure: start(false) },
    };
  },
});

compare('Searching 5,000 memories', {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    const { service, db } = await openMemory({ semantic: 5000 });
    const bare = db.prepare('SELECT * FROM mem0_memories');
    return {
      program: {
        name: 'search',
        measure: () => cpuTime(() => service.searchMemories(USER, '下周的 design review')),
      },
      baseline: { name: 'bare SQL', measure: () => cpuTime(() => bare.all()) },
    };
  },
});

compare('Adding a memory with all layers nearly full', {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    // Takes a store and returns its measurement. The store is kept from round to round and grows
    // by five memories each time; random texts keep an addition from repeating an earlier one. The
    // division gives the time of one addition.
    const adding =
      ({ service }: TestMemory) =>
      async () => {
        const addSome = async () => {
          for (let count = 0; count < ADDS; count++) await service.addMemory(USER, crypto.randomUUID());
        };
        return (await cpuTime(addSome)) / ADDS;
      };
    // Together 3,267 memories, against 300 in a single layer on the other side.
    const full = await openMemory({ profile: 49, semantic: 920, episodic: 299, artifact: 1999 });
    return {
      program: { name: 'nearly full', measure: adding(full) },
      baseline: { name: 'beside 300', measure: adding(await openMemory({ semantic: 300 })) },
    };
  },
});

compare('An index run over 2,000 unchanged notes', {
  unit: 'µs',
  rounds: 5,
  prepare: async () => {
    const { service, db } = await openMemory({}, 2000);
    const indexer = new HistoricalDataMigrationService(service, undefined, db);
    // This run does the real indexing, untimed. The measured ones then meet notes that have not
    // changed since.
    await indexer.migrateAll();
    // The table's name is put into the text because SQL parameters can stand for values only.
    const readBoth = () =>
      ['notes', 'mem0_memories'].map((table) => db.prepare(`SELECT * FROM ${table}`).all());
    return {
      program: { name: 'the run', measure: () => cpuTime(() => indexer.migrateAll()) },
      baseline: { name: 'reading notes and memories', measure: () => cpuTime(readBoth) },
    };
  },
});

/** The vectors are handed in: their making is the model's time, not the store's. */
async function openMemory(layers: Readonly<Record<string, number>>, notes = 0): Promise<TestMemory> {
  const manager = new DatabaseManager();
  const folder = await makeNoteFolder(notes, undefined, { hoursApart: 1 });
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const memory = new TestMemory(manager);
  // memory.service is looked up at the time of cleaning up, so the service held by then is closed,
  // and the database only after it.
  cleanUpOnce(() => memory.service.close().then(() => manager.close()));
  installModel(memory.folder);
  const service = await memory.renew({
    embedder: { run: async () => randomVector(), close: async () => {} },
  });
  await service.initialize();
  // The rows are inserted directly and not through addMemory, so a layer starts with the count
  // asked for.
  for (const [memory_layer, count] of Object.entries(layers)) {
    for (let number = 0; number < count; number++) {
      const content = `第 ${number} 条：We discussed the design. 会议记录：下周完成设计。`.repeat(3);
      memory.insert({ memory_layer, content, metadata: '{}', embedding_blob: vectorToBlob(randomVector()) });
    }
  }
  return memory;
}
