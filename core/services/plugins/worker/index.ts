import 'ses';
import { parentPort, workerData } from 'node:worker_threads';
import { followTimeZone } from '../../../utils/time/followTimeZone';
import type { HostMessage, WorkerStart } from '../messages';
import { PluginWorker } from './PluginWorker';

followTimeZone();
// Only with the real environment can a thread follow. The plugin has no business there.
process.env = {};

// Memory that is handed out uncleared holds what the whole program has left in it: notes, keys and tokens.
Object.assign(Buffer, { poolSize: 0, allocUnsafe: Buffer.alloc, allocUnsafeSlow: Buffer.alloc });

// A script context alone confines nothing: each function, error or buffer that is handed into it leads to this
// thread's own built-ins, and from there to `process`. Frozen, they compile no code and take no planted getters.
lockdown({
  errorTaming: 'unsafe',
  consoleTaming: 'unsafe',
  errorTrapping: 'none',
  unhandledRejectionTrapping: 'none',
});
// The class behind all buffers hides behind a getter. Given another parent, it would hand that uncleared memory too.
harden([Buffer, Reflect.get(Buffer, Symbol.species)]);

const start: WorkerStart = workerData;
const worker = new PluginWorker(start, (message) => parentPort?.postMessage(message));
parentPort?.on('message', (message: HostMessage) => worker.handleParentMessage(message));
void worker.bootstrap();
