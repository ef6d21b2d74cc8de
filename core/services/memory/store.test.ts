/*
 * Covers the start of the memory service, its settings and the byte form of vectors. The start
 * tests build services of their own to go through a missing database, a failed start that is tried
 * again, and a table in an older layout that is upgraded in steps. The remaining tests work with
 * the ready service that `useMemory` provides.
 */
import { describe, expect, it } from 'vitest';
import { Mem0Service } from './Mem0Service';
import { USER, useMemory } from './testMemory';

const memory = useMemory();

describe('starting', () => {
  it('fails without a database, creates none, and refuses what needs one', async () => {
    const service = new Mem0Service(`${memory.folder}/missing.db`, memory.folder);
    expect(service.getStatus()).toMatchObject({
      state: 'idle',
      models: [],
      autoMemory: true,
      lastIndexedAt: null,
    });
    const error = `Database not found: ${memory.folder}/missing.db`;
    expect(await service.initialize()).toEqual({ success: false, error });
    expect(service.getStatus()).toMatchObject({ state: 'failed', error });
    // Without a database, writing a setting or a memory fails loudly, while reading the profile
    // gives an empty list.
    expect(() => service.setSetting('auto_memory', false)).toThrow('Mem0 database not ready');
    await expect(service.addMemory(USER, 'hello')).rejects.toThrow('Mem0 service not initialized');
    expect(await service.getProfileMemories(USER)).toEqual([]);
  });

  it('keeps its connection after a failed start, and starts once', async () => {
    let connections = 0;
    const service = await memory.renew({
      openConnection: () => {
        connections++;
        return memory.manager.openConnection();
      },
    });
    // The start fails only at the model, after the database is open, which is why the setting
    // below can be stored.
    memory.embedder.onRequest = () => Promise.reject(new Error('no model'));
    await service.initialize();
    service.setSetting('auto_memory', false);
    expect(service.getStatus()).toMatchObject({ state: 'failed', error: 'no model', autoMemory: false });

    memory.embedder.onRequest = () => {};
    // The second call comes while the first is under way and is turned down at once, not made to
    // wait.
    expect(await Promise.all([service.initialize(), service.initialize()])).toEqual([
      { success: true },
      { success: false, error: 'Initialization in progress' },
    ]);
    expect(await service.initialize()).toEqual({ success: true, message: 'Already initialized' });
    expect([connections, service.getStatus().error]).toEqual([1, null]);
  });

  it('upgrades the first table, 2,000 vectors at each start', async () => {
    memory.db.exec(`
      DROP TABLE mem0_memories;
      CREATE TABLE mem0_memories (id INTEGER PRIMARY KEY AUTOINCREMENT, user_id TEXT NOT NULL, content TEXT NOT NULL,
        embedding TEXT, metadata TEXT, category TEXT, created_at INTEGER NOT NULL, updated_at INTEGER NOT NULL);
      CREATE TABLE mem0_fts (content);
      CREATE TRIGGER mem0_fts_insert AFTER INSERT ON mem0_memories BEGIN INSERT INTO mem0_fts VALUES (1); END;`);
    memory.insert({ metadata: 'no JSON' });
    memory.insert({ metadata: '{"source":"user_note","note_id":7}' });
    memory.insert({ metadata: '{"source":"user_todo","todo_id":8}' });
    // With the three rows above this makes 2503, of which 2500 carry a vector as JSON text.
    for (let count = 0; count < 2500; count++) memory.insert({ embedding: '[1, 0]' });

    const service = await memory.renew();
    await service.initialize();
    expect(memory.column('count(embedding_blob)')).toEqual([2000]);
    expect(memory.column('source_key').slice(0, 4)).toEqual([null, 'note:7', 'todo:8', null]);
    expect(memory.db.prepare("SELECT name FROM sqlite_master WHERE name LIKE 'mem0_fts%'").all()).toEqual([]);
    memory.embedder.vectors.set('other', [1, 0]);
    // All 2500 are found although 500 have no blob yet, so vectors in the old form must stay
    // readable. Limit and budget are raised because the defaults would cut the list.
    expect(await service.searchMemories(USER, 'other', { limit: 3000, maxTokens: 1e6 })).toHaveLength(2500);
    // Offset 2502 of 2503 rows leaves one, whose unreadable metadata comes out as an empty object.
    expect(await service.getMemories(USER, { offset: 2502 })).toMatchObject([
      { memory_layer: 'semantic', source: 'unknown', memory_type: 'knowledge', metadata: {} },
    ]);

    await (await memory.renew()).initialize();
    // The SQL joins two counts as text: '2500' blobs and '0' old vectors make '25000'.
    expect(memory.column('count(embedding_blob) || count(embedding)')).toEqual(['25000']);
  });
});

it('reads a damaged setting as the default, and survives a listener that throws', () => {
  // A lone brace is not valid JSON, so parsing the stored value fails.
  memory.db.exec("INSERT INTO mem0_meta VALUES ('auto_memory', '{')");
  expect(memory.service.getSetting('auto_memory', 'default')).toBe('default');
  // The listener throws when it is called; the setting must be stored all the same.
  memory.service.on('status', () => expect.unreachable());
  memory.service.setSetting('auto_memory', false);
  // The default is true here, so a stored false must not be mistaken for a missing value.
  expect(memory.service.getSetting('auto_memory', true)).toBe(false);
});

it('stores vectors as little-endian floats, and reads them wherever they lie', () => {
  // Taken off the service, both functions have to work without `this`.
  const { vectorToBlob, blobToVector } = memory.service;
  expect(vectorToBlob([1, -2]).toString('hex')).toBe('0000803f000000c0');
  // subarray(1) starts at an odd offset, where a Float32Array cannot be laid directly over the
  // bytes because it needs a multiple of 4.
  expect([...blobToVector(Buffer.from('ff0000803f000000c0', 'hex').subarray(1))]).toEqual([1, -2]);
});
