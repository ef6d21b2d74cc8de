import { expect, test } from 'vitest';
import { stayAtHome } from './fetchAtHome';

test.each([
  ['https://a.test/x', 'https://a.test/', 'https://a.test/x'],
  ['http://a.test/x?y', 'https://a.test:8443/', 'https://a.test:8443/x?y'],
  ['http://a.test//evil.test/x', 'https://a.test/', 'https://a.test//evil.test/x'],
  ['https://a.test:5001/x', 'http://a.test:5000/', 'https://a.test:5001/x'],
  ['http://a.test:81/x', 'http://a.test/', undefined],
  ['https://evil.test/x', 'https://a.test/', undefined],
  ['https://b.test/x', 'https://a.test/', 'https://b.test/x'],
  ['http://b.test/x', 'https://a.test/', undefined],
])('%s may be asked for %s as %s', (url, server, expected) => {
  const isNeighbour = (host: string) => host === 'b.test';
  expect(stayAtHome(new URL(url), { server: new URL(server), isNeighbour })?.href).toBe(expected);
});
