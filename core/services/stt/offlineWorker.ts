/*
 * Runs one speech job in a worker thread and ends the thread. The job arrives as `workerData`;
 * progress, then one result or error, goes back through `post`. Both kinds of job run inside
 * `withModel`, which loads the model and releases it again.
 */
import { mkdir } from 'node:fs/promises';
import { parentPort, workerData } from 'node:worker_threads';
import { errorMessage } from '../../../common/errorMessage';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import {
  getReadyMarker,
  type JobMessage,
  type JobResults,
  type OfflineJob,
  SPEECH_MODEL,
} from './offlineJob';
import { readPcmWav } from './readPcmWav';
import { SpeechModel } from './SpeechModel';

const job: OfflineJob = workerData;
const post = (message: JobMessage) => parentPort?.postMessage(message);

// A message is heard only between two inferences, where the thread can end without harm.
parentPort?.once('message', () => process.exit());

// The result is posted only after the model's release, so a failing release is reported as an
// error instead.
try {
  post({ type: 'result', data: await (job.mode === 'prepare' ? prepare() : transcribe()) });
} catch (error) {
  post({ type: 'error', error: errorMessage(error) });
}
// After one file has failed the runtime goes on loading the others.
process.exit();

async function prepare(): Promise<JobResults['prepare']> {
  await mkdir(job.cacheDir, { recursive: true });
  return withModel(async () => {
    // Runs only once `load` has succeeded, so a failed download leaves no new marker.
    await writeFileAtomic(getReadyMarker(job.cacheDir), JSON.stringify({ model: SPEECH_MODEL }));
    return { ready: true };
  });
}

function transcribe(): Promise<JobResults['transcribe']> {
  // Read before the model loads, so an unsuitable recording fails early. A missing one becomes
  // zero bytes, which `readPcmWav` refuses.
  const samples = readPcmWav(job.audio ?? new Uint8Array());
  return withModel(async (model) => ({ text: await model.transcribe(samples, job.language) }));
}

async function withModel<Result>(work: (model: SpeechModel) => Promise<Result>): Promise<Result> {
  const model = await SpeechModel.load({
    folder: job.cacheDir,
    mayDownload: job.mode === 'prepare',
    onProgress: (data) => post({ type: 'progress', data }),
  });
  try {
    return await work(model);
  } finally {
    await model.release();
  }
}
