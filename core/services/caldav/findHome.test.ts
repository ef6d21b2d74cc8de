/*
 * Checks which hosts may share a server's password: those with the same registrable domain, as
 * icloud.com here, but not neighbours below duckdns.org or co.uk, nor another IP address.
 */
import { expect, test } from 'vitest';
import { findHome } from './findHome';

test.each([
  ['caldav.icloud.com', 'p12-caldav.icloud.com', true],
  ['caldav.icloud.com', 'icloud.com.evil.test', false],
  ['mine.duckdns.org', 'other.duckdns.org', false],
  ['mine.co.uk', 'other.co.uk', false],
  ['192.168.1.5', '192.168.1.6', false],
])('the password for %s may go to %s: %s', async (server, host, expected) => {
  const { isNeighbour } = await findHome(new URL(`https://${server}`));
  expect(isNeighbour?.(host)).toBe(expected);
});
