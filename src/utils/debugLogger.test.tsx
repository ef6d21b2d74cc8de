/*
 * Checks that the console hears `log` and `debug` only while the flag is exactly "true", `warn`
 * regardless, and that unreadable storage counts as off.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { debugLogger, isDebugEnabled } from './debugLogger';

// Without this, the flag and the throwing `getItem` would leak into later tests.
afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

it('writes for developers only while local storage says so', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // A truthy "1" isn't enough.
  localStorage.setItem('debug', '1');
  debugLogger.log('a');
  debugLogger.warn('b');
  expect(log).not.toHaveBeenCalled();
  expect(warn).toHaveBeenCalledWith('b');

  localStorage.setItem('debug', 'true');
  debugLogger.debug('c', 1);
  expect(log).toHaveBeenCalledWith('[DEBUG]', 'c', 1);
});

it('stays silent where storage cannot be read', () => {
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('SecurityError');
  });
  expect(isDebugEnabled()).toBe(false);
});
