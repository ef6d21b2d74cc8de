import { hash } from 'node:crypto';

/** A few characters that tell whether a value is still the same. */
export function fingerprint(value: unknown): string {
  return hash('sha256', JSON.stringify(value), 'base64').slice(0, 12);
}
