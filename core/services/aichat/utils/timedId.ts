import { randomInt } from 'node:crypto';

/** The time and some random digits, both in base 36: "mjx1k2a0_4fz9". */
export function timedId(now: number, randomDigits = 4): string {
  const random = randomInt(36 ** randomDigits).toString(36);
  return `${now.toString(36)}_${random.padStart(randomDigits, '0')}`;
}
