import { once } from 'node:events';
import { parentPort, workerData } from 'node:worker_threads';
import { checkLength } from '../ClipError';
import { readPage } from './readPage';

const port = parentPort;
if (!port) throw new Error('This runs as a thread of the clipper');

const given = once(port, 'message');
if (workerData.isPageComing) await import('jsdom'); // takes long, and the page is still on its way
const [task] = await given;
const content = await readPage(task);
// Here, since handing over a text of any length would cost the core as much memory again.
checkLength(content?.markdown ?? '');
port.postMessage(content);
