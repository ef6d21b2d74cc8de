import { SystemListener } from '../../../core/shell/thread/win32/SystemListener';

// Node.js waits for its threads, also for one that waits in the system.

await SystemListener.start(() => {});
process.exit(7);
