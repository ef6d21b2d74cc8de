import { stat } from 'node:fs/promises';
import type { StoredTime } from '../../../common/types/stored';
import { formatStoredTime } from '../time/storedTime';
import { readTime } from '../time/timeText';

export const CLOCK_TOLERANCE = 60_000;

/** Null for what is no time, not after 1970 or still to come: the caller then takes the present time. */
export function toStoredTime(value: unknown): StoredTime | null {
  const time = toMilliseconds(value);
  if (!(time > 0 && time <= Date.now() + CLOCK_TOLERANCE)) return null;
  return formatStoredTime(new Date(time));
}

function toMilliseconds(value: unknown): number {
  if (value instanceof Date) return value.getTime();
  if (typeof value === 'string') return readTime(value).getTime();
  return typeof value === 'number' ? value : Number.NaN;
}

/** ISO times in UTC. */
interface FileTimes {
  readonly created_at: string;
  readonly updated_at: string;
}

/** When the content of a file was made and last changed; empty when the file does not tell. */
export async function getFileTimes(file: string): Promise<FileTimes | Record<string, never>> {
  try {
    const { birthtimeMs, mtimeMs } = await stat(file);
    const known = [birthtimeMs, mtimeMs].filter((time) => time > 0);
    if (known.length === 0) return {};
    // A copy is born when it is made, but keeps the time of the last change.
    const created = Math.min(...known);
    return {
      created_at: new Date(created).toISOString(),
      updated_at: new Date(mtimeMs > 0 ? mtimeMs : created).toISOString(),
    };
  } catch {
    return {}; // An import goes on without the times.
  }
}
