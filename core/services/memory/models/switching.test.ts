/*
 * Checks what becomes of stored vectors and of the user's choice when the active model changes,
 * also in the middle of other work. Several tests use `memory.embedder.onRequest`, which runs
 * while an embedding is asked for, to place a switch, an edit or a failure at an exact moment.
 * `reindexed()` then polls until no background run is reported, and the table columns show which
 * model each vector belongs to.
 */
import { rmSync } from 'node:fs';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { MODEL_IDS } from '../../../../tests/support/models/ModelHub';
import { Mem0Service } from '../Mem0Service';
import { USER, useMemory } from '../testMemory';

const { base, multilingual } = MODEL_IDS;
const memory = useMemory();
const reindexed = () => expect.poll(() => memory.service.getStatus().reindex).toBeNull();

it('re-indexes in batches and tells of each', async () => {
  // Every row has its own user and is superseded, so the run must also reach rows that a search
  // passes over.
  for (let count = 0; count < 40; count++) memory.insert({ user_id: `user ${count}`, superseded_by: -1 });
  const told: unknown[] = [];
  memory.service.on('status', ({ reindex }) => told.push(reindex?.done));
  await memory.service.setActiveModel(multilingual);
  await reindexed();
  // 40 rows in batches of 16 give 16, 32 and, with the last 8, 40. The outer undefined values are
  // the statuses before and after the run.
  expect(told).toEqual([undefined, 0, 16, 32, 40, undefined]);
  expect(memory.column('DISTINCT embedding_model')).toEqual([multilingual]);
});

it('labels a vector with the model that made it, whichever is active by then', async () => {
  // The check of `text` leaves out requests that only load a model; a switch makes one itself and
  // would otherwise set off another switch.
  memory.embedder.onRequest = ({ text }) => text && memory.service.setActiveModel(multilingual);
  await memory.service.addMemory(USER, 'written during a switch');
  expect(memory.column('embedding_model')).toEqual([base]);
});

it('never gives edited text the vector of its former wording', async () => {
  memory.insert({ content: 'former' });
  memory.embedder.vectors.set('former', [1]).set('edited', [2]);
  // The edit lands while the old wording is being embedded, so [1] comes back for a row that
  // already reads 'edited'.
  memory.embedder.onRequest = ({ text }) => text === 'former' && memory.service.updateMemory(1, 'edited');
  await memory.service.setActiveModel(multilingual);
  await reindexed();
  expect(memory.column('embedding_blob')).toEqual([memory.service.vectorToBlob([2])]);
});

it('comes to an end over a memory that was cut in the middle of an emoji', async () => {
  // Half a surrogate pair has no UTF-8 form. If such a row never stopped matching, the loop in
  // renewAll would fetch it forever.
  await memory.service.addMemory(USER, 'likes coffee \ud83d');
  await memory.service.setActiveModel(multilingual);
  await reindexed();
  expect(memory.column('embedding_model')).toEqual([multilingual]);
});

it('follows a switch back in the middle of a re-index', async () => {
  for (let count = 0; count < 40; count++) memory.insert({ content: `text ${count}` });
  // The switch back comes when part of the rows may already carry the other model. The current
  // batch is finished, then a new run starts for the base model.
  memory.embedder.onRequest = ({ text }) => text === 'text 20' && memory.service.setActiveModel(base);
  await memory.service.setActiveModel(multilingual);
  await reindexed();
  // A row without a model name counts as one of the base model.
  expect(memory.column(`DISTINCT coalesce(embedding_model, '${base}')`)).toEqual([base]);
});

it.each(['succeeds', 'fails'])("keeps the user's choice when an earlier start %s", async (outcome) => {
  const service = await memory.renew();
  // The user's switch happens inside the load of the base model, so the older start ends last and
  // must not overwrite the newer choice.
  memory.embedder.onRequest = async ({ modelId }) => {
    if (modelId !== base) return;
    await service.setActiveModel(multilingual);
    if (outcome === 'fails') throw new Error('no model');
  };
  expect(await service.initialize()).toEqual({ success: true });
  expect(service.getStatus()).toMatchObject({ state: 'ready', error: null, activeModel: multilingual });
});

it('follows a switch in another process as soon as the new model loads', async () => {
  const elsewhere = new Mem0Service(memory.db.name, memory.folder, { embedder: memory.embedder });
  onTestFinished(() => elsewhere.close());
  await elsewhere.initialize();
  await memory.service.setActiveModel(multilingual);
  memory.embedder.onRequest = ({ modelId, text }) => {
    if (modelId === multilingual && text === undefined) throw new Error('damaged');
  };
  // The new model cannot load yet, so this memory still gets a vector of the base model.
  await elsewhere.addMemory(USER, 'likes coffee');
  memory.embedder.onRequest = () => {};
  await elsewhere.addMemory(USER, 'plays chess');
  expect(memory.column('embedding_model')).toEqual([base, multilingual]);
});

it('falls back to the base model when the chosen one is gone, and remembers the choice', async () => {
  await memory.service.setActiveModel(multilingual);
  await memory.service.addMemory(USER, 'likes coffee');
  rmSync(path.join(memory.folder, 'models', multilingual), { recursive: true });

  const service = await memory.renew({ autoReindex: true });
  await service.initialize();
  await reindexed();
  expect(memory.column('embedding_model')).toEqual([base]);
  // The setting keeps the user's choice although the base model is the one in use.
  expect(service.getSetting('embedding_model')).toBe(multilingual);
  await expect(service.setActiveModel(multilingual)).rejects.toThrow('模型尚未下载');
  await expect(service.setActiveModel('../other')).rejects.toThrow('未知模型');
});
