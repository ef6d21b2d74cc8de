/*
 * Checks isInstalled with one lock file against records that each differ from a complete one in at
 * most one entry. Every case lays its `record` over `all`, and the fixed system keeps the answers
 * the same on whatever machine runs them.
 */
import { expect, it } from 'vitest';
import { isInstalled } from './isInstalled.mjs';

const system = { os: 'linux', cpu: 'x64', libc: 'glibc' };
const project = { version: '1.0.0', optionalDependencies: { tray: '3.0.0' } };
const react = { version: '19.3.1', integrity: 'sha512-a' };
const tray = { version: '3.0.0', integrity: 'sha512-t', optional: true };
const forLinux = { version: '0.28.2', integrity: 'sha512-b', optional: true, os: ['linux'], cpu: ['x64'] };
/**
 * The last three may be missing from `all`: one is for another os, one for another libc, and the
 * last names neither os nor cpu. `tray` names none either, but the project itself wishes for it.
 */
const wanted = {
  '': project,
  'node_modules/react': react,
  'node_modules/tray': tray,
  'node_modules/for-linux': forLinux,
  'node_modules/for-mac': { ...forLinux, os: ['darwin'] },
  'node_modules/for-musl': { ...forLinux, libc: ['musl'] },
  'node_modules/needed-by-others-only': { ...tray, integrity: 'sha512-n' },
};
const all = { 'node_modules/react': react, 'node_modules/tray': tray, 'node_modules/for-linux': forLinux };
/**
 * JSON.stringify drops keys whose value is undefined, so such a case takes the package out.
 */
const write = (packages: object) => JSON.stringify({ packages });

it.each([
  { what: 'all that this system needs', record: {}, expected: true },
  { what: 'something that is no longer wanted', record: { 'node_modules/vue': react }, expected: true },
  { what: 'another version', record: { 'node_modules/react': forLinux }, expected: false },
  { what: 'less than is wanted', record: { 'node_modules/react': undefined }, expected: false },
  { what: 'no optional package of its own', record: { 'node_modules/tray': undefined }, expected: false },
  { what: 'no part for this system', record: { 'node_modules/for-linux': undefined }, expected: false },
])('$what: $expected', ({ record, expected }) => {
  expect(isInstalled(write(wanted), write({ ...all, ...record }), system)).toBe(expected);
});
