import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

// Without global test functions it does not unmount by itself, and timers of what is left outlive the document.
afterEach(cleanup);

// On a busy computer the first search of a file takes longer than the second that it is given otherwise.
configure({ asyncUtilTimeout: 20_000 });

// jsdom measures nothing, and nothing fades.
class StillObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
Object.assign(globalThis, { ResizeObserver: StillObserver });
Object.assign(Reflect.get(globalThis, 'document'), { getAnimations: () => [] });
