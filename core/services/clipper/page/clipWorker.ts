import { parentPort, workerData } from 'node:worker_threads';
import { readPage } from './readPage';

parentPort?.postMessage(await readPage(workerData));
