import { parentPort, workerData } from 'node:worker_threads';
import { checkLength } from '../ClipError';
import { readPage } from './readPage';

const content = await readPage(workerData);
// Here, since handing over a text of any length would cost the core as much memory again.
checkLength(content?.markdown ?? '');
parentPort?.postMessage(content);
