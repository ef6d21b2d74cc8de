/*
 * Checks both sources of the data folder: the installed shell when a desktop is present, and
 * otherwise the environment and platform. These are passed as arguments, so the rules of each
 * system can be tested on any other.
 */
import path from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { getUserDataPath } from './userDataPath';

// The cases below need a shell that reports no desktop, so no recording shell may outlive its
// test.
afterEach(() => installShell());

it('asks the desktop anew at each call', () => {
  installShell(createRecordingShell('/first').shell);
  expect(getUserDataPath()).toBe('/first');
  installShell(createRecordingShell('/second').shell);
  expect(getUserDataPath()).toBe('/second');
});

// An empty HOME counts as unset and gives way to USERPROFILE. On Windows APPDATA comes first, and
// without it the home folder is used directly.
it.each([
  ['linux', { HOME: '/home/u' }, ['/home/u', '.config', 'Zezar']],
  ['linux', { HOME: '', USERPROFILE: '/home/u' }, ['/home/u', '.config', 'Zezar']],
  ['darwin', { HOME: '/Users/u' }, ['/Users/u', 'Library', 'Application Support', 'Zezar']],
  ['win32', { USERPROFILE: 'C:/Users/u', APPDATA: 'C:/Roaming' }, ['C:/Roaming', 'Zezar']],
  ['win32', { USERPROFILE: 'C:/Users/u' }, ['C:/Users/u', 'Zezar']],
] as const)('finds the data without a desktop on %s with %o', (platform, env, parts) => {
  expect(getUserDataPath(env, platform)).toBe(path.join(...parts));
});

it('fails without a home folder', () => {
  expect(() => getUserDataPath({}, 'linux')).toThrow('No home folder is known');
  expect(() => getUserDataPath({}, 'win32')).toThrow('No home folder is known');
});
