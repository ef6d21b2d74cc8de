import { afterAll } from 'vitest';
import { cleanUpAll } from './cleanUp';
import { moveTo, startDesktop } from './desktop';

// Runs before each test file. With a desktop of their own, files can run at the same time and none meets the windows,
// the pointer or the focus of another.
moveTo(await startDesktop());
afterAll(cleanUpAll);
