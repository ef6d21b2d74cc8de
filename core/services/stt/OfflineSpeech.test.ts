import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { ModelHub } from '../../../tests/support/models/ModelHub';
import { OfflineSpeech } from './OfflineSpeech';

const script = useBuiltWorker('core/services/stt/offlineWorker.ts');
let folder = '';

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-speech-'));
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

it('is not ready after a download that broke off, and the next one clears its remains', async () => {
  const hub = await new ModelHub().start();
  onTestFinished(() => hub.stop());
  vi.stubEnv('ZEZAR_MODEL_HOSTS', hub.url);
  const speech = new OfflineSpeech(folder, script);

  hub.fault = (file) => (file.includes('decoder') ? 'break' : undefined);
  await expect(speech.run('prepare')).rejects.toThrow();
  expect(speech.status()).toEqual({ ready: false, busy: false });

  hub.fault = () => undefined;
  writeFileSync(path.join(folder, 'config.json.tmp.1.a'), '{');
  await speech.run('prepare');
  expect(speech.status()).toEqual({ ready: true, busy: false });
  expect(readdirSync(folder, { recursive: true }).join()).not.toContain('.tmp');
});

it('is idle again after its thread has died', async () => {
  const speech = new OfflineSpeech(folder, new URL('data:text/javascript,process.exit(3)'));
  await expect(speech.run('prepare')).rejects.toThrow('语音处理已中断 (3)');
  expect(speech.status().busy).toBe(false);
});
