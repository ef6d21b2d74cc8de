import { randomBytes } from 'node:crypto';

/** Cannot be guessed, and fits into addresses, cookies and window names. */
export function makeSecret(): string {
  return randomBytes(24).toString('hex');
}
