import { expect, it } from 'vitest';
import { isInstalled } from './isInstalled.mjs';

const project = { version: '1.0.0' };
const react = { version: '19.3.1', integrity: 'sha512-a' };
const forMac = { version: '0.28.2', integrity: 'sha512-b', optional: true };
const write = (packages: object) => JSON.stringify({ packages });

it.each([
  { what: 'all that this system needs', record: { react }, expected: true },
  { what: 'something that is no longer wanted', record: { react, vue: react }, expected: true },
  { what: 'another version', record: { react: { ...react, integrity: 'sha512-c' } }, expected: false },
  { what: 'less than is wanted', record: {}, expected: false },
])('$what: $expected', ({ record, expected }) => {
  expect(isInstalled(write({ '': project, react, forMac }), write(record))).toBe(expected);
});
