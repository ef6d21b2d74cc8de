import { afterAll, beforeAll, describe, vi } from 'vitest';

const ZONES = ['Asia/Shanghai', 'America/New_York', 'Europe/Berlin', 'UTC'];

/** Runs the tests of a date rule once in each time zone: east and west of UTC, with and without summer time. */
export function describeInTimeZones(name: string, tests: (zone: string) => void): void {
  describe.each(ZONES)(`${name} (%s)`, (zone) => {
    // Node follows this variable while it runs.
    const enter = () => void vi.stubEnv('TZ', zone);
    const leave = () => void vi.unstubAllEnvs();
    beforeAll(enter);
    afterAll(leave);
    // Tables of cases are built now, before any test runs.
    enter();
    tests(zone);
    leave();
  });
}
