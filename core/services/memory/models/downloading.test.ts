/*
 * Exercises how the memory service fetches, loads, mends and cancels embedding models, with two
 * ModelHub instances as hub and mirror. Before each test both start without faults and with empty
 * request lists, and the models folder is removed. A test then sets `fault` to choose what goes
 * wrong, and checks the service's answer, the files on disk and the requests received.
 */
import { readdirSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useBuiltWorker } from '../../../../tests/support/buildWorker';
import { installModel, MODEL_IDS, ModelHub } from '../../../../tests/support/models/ModelHub';
import { USER, useMemory } from '../testMemory';
import { EmbeddingThread } from './EmbeddingThread';

const { base, multilingual } = MODEL_IDS;
const script = useBuiltWorker('core/services/memory/models/embeddingWorker.ts');
const memory = useMemory();
const [hub, mirror] = [new ModelHub(), new ModelHub()];

const models = () => path.join(memory.folder, 'models');
const storedFiles = () =>
  readdirSync(models(), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ name }) => name);
/**
 * Strikes only the weights; for other files it gives undefined, which stands for no fault.
 */
const inWeights = (fault: 'stall' | 'break') => (file: string) =>
  file.endsWith('.onnx') ? fault : undefined;

beforeEach(async () => {
  for (const source of [hub, mirror]) {
    source.fault = () => undefined;
    source.requests.length = 0;
    await source.start();
  }
  vi.stubEnv('ZEZAR_MODEL_HOSTS', `${hub.url}/, ${mirror.url}`);
  // Without `force` this throws when the folder is missing, so the setup of useMemory has to come
  // first.
  rmSync(models(), { recursive: true });
});

afterEach(async () => {
  vi.unstubAllEnvs();
  await Promise.all([hub.stop(), mirror.stop()]);
});

it('fetches the base model at a later try, finds by meaning, and replaces a damaged second one', async () => {
  const service = await memory.renew({ embedder: new EmbeddingThread(script), downloadBaseModel: true });
  hub.fault = mirror.fault = () => 503;
  expect(await service.initialize()).toEqual({ success: false, error: '下载失败：HTTP 503' });
  // Only the mirror recovers. The hub still answers 503, so this start can succeed only by way of
  // the mirror.
  mirror.fault = () => undefined;
  expect(await service.initialize()).toEqual({ success: true });

  expect(await service.addMemory(USER, 'Goes jogging on Sundays')).toMatchObject({ embedding_dim: 384 });
  await service.addMemory(USER, 'Drinks espresso');
  installModel(memory.folder, multilingual);
  writeFileSync(path.join(models(), multilingual, 'onnx/model_quantized.onnx'), 'damaged');
  await expect(service.setActiveModel(multilingual)).rejects.toThrow('文件可能已损坏');
  // The failed switch must leave the base model working. 'coffee' is no part of 'Drinks espresso',
  // so only the vectors can bring the two together.
  expect(await service.searchMemories(USER, 'coffee')).toMatchObject([{ content: 'Drinks espresso' }]);

  // Plain success without `alreadyInstalled` shows that the damaged files did not count as an
  // installed model.
  expect(await service.downloadModel(multilingual)).toEqual({ success: true });
  await service.setActiveModel(multilingual);
  await expect.poll(() => service.getStatus().reindex).toBeNull();

  const underWay = service.textToVector('coffee');
  // Gives the request a moment to get going. Closing must then let it finish, not drop it.
  await Promise.resolve();
  await service.close();
  expect(await underWay).toHaveLength(384);
});

it.each(['config.json', 'onnx/model_quantized.onnx'])(
  'mends a base model with a damaged %s at the next try',
  async (file) => {
    installModel(memory.folder, base);
    writeFileSync(path.join(models(), base, file), '<html>');
    const service = await memory.renew({ embedder: new EmbeddingThread(script), downloadBaseModel: true });
    expect(await service.initialize()).toMatchObject({ error: expect.stringContaining('文件可能已损坏') });
    expect(await service.initialize()).toEqual({ success: true });
    expect(await service.textToVector('coffee')).toHaveLength(384);
  },
);

it('fetches nothing unless it may', async () => {
  expect(await (await memory.renew()).initialize()).toEqual({
    success: false,
    error: `模型 ${base} 尚未下载`,
  });
  await expect(memory.service.downloadModel(base)).rejects.toThrow('该模型无需下载');
  expect(hub.requests).toEqual([]);
});

it('runs one download, which can be cancelled and leaves nothing', async () => {
  const { service } = memory;
  hub.fault = inWeights('stall');
  const download = service.downloadModel(multilingual);
  // The stalled weights hold the download open, so the checks below see it half done.
  await expect.poll(() => storedFiles()).toContain('model_quantized.onnx.part');
  expect(service.getStatus().download?.loaded).toBeGreaterThan(0);
  // No file may lose its .part suffix while the weights are still missing.
  expect(storedFiles().filter((name) => !name.endsWith('.part'))).toEqual([]);
  await expect(service.downloadModel(multilingual)).rejects.toThrow('已有模型正在下载');

  service.cancelDownload();
  expect(await download).toEqual({ success: false, cancelled: true });
  // The mirror got no request: a cancelled download must not be taken for a failed host.
  expect([storedFiles(), service.getStatus().download, mirror.requests]).toEqual([[], null, []]);
});

it('does not take a file that broke off for a whole one', async () => {
  hub.fault = inWeights('break');
  await expect(memory.service.downloadModel(multilingual)).rejects.toThrow('下载失败：');
  expect(storedFiles()).toEqual([]);
});

it('turns to the mirror when the hub is silent, and waits for the hub only once', async () => {
  const service = await memory.renew({ headerTimeoutMs: 1500 });
  hub.fault = () => 'silent';
  expect(await service.downloadModel(multilingual)).toEqual({ success: true });
  // The hub gets one request and the mirror four, so after the first timeout of 1500 ms the other
  // files go straight to the mirror.
  expect([hub.requests.length, mirror.requests.length]).toEqual([1, 4]);
  expect(await service.downloadModel(multilingual)).toEqual({ success: true, alreadyInstalled: true });
});
