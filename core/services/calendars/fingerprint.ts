import { createHash } from 'node:crypto';

/** A few characters that tell whether a value is still the same. */
export function fingerprint(value: unknown): string {
  return createHash('sha256').update(JSON.stringify(value)).digest('base64').slice(0, 12);
}
