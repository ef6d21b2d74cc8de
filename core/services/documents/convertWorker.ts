/*
 * Runs inside the worker thread: converts the document in `workerData` and posts one answer, with
 * a failure turned into text.
 */
import { parentPort, workerData } from 'node:worker_threads';
import { errorMessage } from '../../../common/errorMessage';
import { convertDocument } from './DocumentConverter';
import type { WorkerAnswer } from './types';

const answer: WorkerAnswer = await convertDocument(workerData).then(
  (result) => ({ result }),
  (error: unknown) => ({ error: errorMessage(error) || String(error) }),
);
parentPort?.postMessage(answer);
