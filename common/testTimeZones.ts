import { afterAll, beforeAll, describe } from 'vitest';

const ZONES = ['Asia/Shanghai', 'America/New_York', 'Europe/Berlin', 'UTC'];

/** Runs the tests of a date rule once in each time zone: east and west of UTC, with and without summer time. */
export function describeInTimeZones(name: string, tests: (zone: string) => void): void {
  describe.each(ZONES)(`${name} (%s)`, (zone) => {
    const usual = process.env.TZ;
    beforeAll(() => setZone(zone));
    afterAll(() => setZone(usual));
    // Tables of cases are built now, before any test runs.
    setZone(zone);
    tests(zone);
    setZone(usual);
  });
}

/** Node follows this variable while it runs. */
function setZone(zone: string | undefined): void {
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
}
