/*
 * Runs OfflineSpeech with a real worker thread against two local model hubs and a temporary
 * folder. The tests follow a job from download to text and check that the status is right after
 * success, a broken download and a dead thread. The folder is new for each test, so each one
 * starts without a model.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { MODEL_IDS, ModelHub } from '../../../tests/support/models/ModelHub';
import { speechModel } from '../../../tests/support/models/speechModel';
import { speakInto } from '../../../tests/support/spokenFiles';
import { convertToWav } from './convertToWav';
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

/**
 * The order in the variable counts: the first address is the hub, the second the mirror that is
 * tried after it.
 */
async function startHubs() {
  const hubs = await Promise.all([new ModelHub().start(), new ModelHub().start()] as const);
  onTestFinished(async () => void (await Promise.all(hubs.map((hub) => hub.stop()))));
  vi.stubEnv('ZEZAR_MODEL_HOSTS', hubs.map(({ url }) => url).join());
  return hubs;
}

it('is not ready after a download that broke off, and turns to the mirror where the hub is blocked', async () => {
  const [hub, mirror] = await startHubs();
  const speech = new OfflineSpeech(folder, script);

  // Breaking off at the decoder leaves the download incomplete, which must not count as ready.
  hub.fault = (file) => (file.includes('decoder') ? 'break' : undefined);
  await expect(speech.run('prepare')).rejects.toThrow('连接中途断开');
  expect(speech.status()).toEqual({ ready: false, busy: false });

  hub.fault = () => 403;
  hub.requests.length = 0;
  await speech.run('prepare');
  expect(speech.status()).toEqual({ ready: true, busy: false });
  // One refusal is enough to leave the hub. The mirror's seven requests match the seven files of
  // the model.
  expect([hub.requests.length, mirror.requests.length]).toEqual([1, 7]);

  // A check of what is there needs no network.
  hub.fault = mirror.fault = () => 500;
  await speech.run('prepare');
});

it('writes nothing down when nobody speaks', async () => {
  const [hub] = await startHubs();
  // The recording does contain speech, so the empty text comes from the model's verdict and not
  // from a silent file.
  hub.models.set(MODEL_IDS.speech, speechModel({ detects: 'nobody' }));
  const speech = new OfflineSpeech(folder, script);
  await speech.run('prepare');
  const { wav } = speakInto(folder);
  expect(await speech.run('transcribe', await convertToWav(wav))).toEqual({ text: '' });
});

it('is idle again after its thread has died', async () => {
  // This script ends with code 3 before it sends any message, so only the exit event can settle
  // the job.
  const speech = new OfflineSpeech(folder, new URL('data:text/javascript,process.exit(3)'));
  await expect(speech.run('prepare')).rejects.toThrow('语音处理已中断 (3)');
  expect(speech.status().busy).toBe(false);
});
