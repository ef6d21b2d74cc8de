/*
 * Downloads three files from a test hub while garbage collections are forced throughout, then
 * compares what is on disk with what the hub holds.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, it, onTestFinished } from 'vitest';
import { MODEL_IDS, ModelHub } from '../../../tests/support/models/ModelHub';
import { downloadModelFiles } from './downloadModelFiles';

it('loses no content to a garbage collection', async () => {
  const hub = await new ModelHub().start();
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-model-'));
  setFlagsFromString('--expose-gc');
  // Only contexts made after the flag was set have gc, so it is taken from a new one. Without a
  // delay the interval fires about every millisecond, so collections fall between the chunks of a
  // body.
  const collecting = setInterval(runInNewContext('gc'));
  onTestFinished(async () => {
    clearInterval(collecting);
    rmSync(folder, { recursive: true });
    await hub.stop();
  });

  const files = ['config.json', 'tokenizer_config.json', 'tokenizer.json'];
  await downloadModelFiles({ modelId: MODEL_IDS.base, files, folder, hosts: [hub.url] });
  const model = hub.models.get(MODEL_IDS.base);
  for (const file of files) expect(readFileSync(path.join(folder, file), 'utf8')).toBe(model?.[file]);
});
