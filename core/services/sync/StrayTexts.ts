import { existsSync, readFileSync } from 'node:fs';
import { HOUR_MS } from '../../../common/durations';
import { isRecord } from '../../../common/isRecord';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { calculateHash } from './utils/hash';

/**
 * The texts of other devices that this one has met on the server and that no index describes, with the time at which it
 * first did. A pass that is under way publishes its index soon. After an hour nobody will, and the text only blocks its
 * file.
 */
export class StrayTexts {
  constructor(
    private readonly file: string,
    private readonly now: () => number,
  ) {}

  /** Tell it of each sight. `entry` is what the index says of the file instead. */
  isAbandoned(path: string, text: string | null, entry: unknown): boolean {
    const seen = this.load();
    const h = calculateHash([text, entry]);
    const known = seen.get(path);
    const age = this.now() - Number(known?.since);
    if (known?.h === h && age >= 0) return age >= HOUR_MS;
    this.save(seen.set(path, { h, since: this.now() }));
    return false;
  }

  /** For a file that the index describes again. */
  forget(path: string): void {
    const seen = this.load();
    if (seen.delete(path)) this.save(seen);
  }

  private load(): Map<string, Readonly<Record<string, unknown>>> {
    const seen = existsSync(this.file) ? jsonOrNothing(readFileSync(this.file, 'utf8')) : null;
    const entries = isRecord(seen) ? Object.entries(seen) : [];
    return new Map(entries.flatMap(([path, sight]) => (isRecord(sight) ? [[path, sight]] : [])));
  }

  private save(seen: ReadonlyMap<string, unknown>): void {
    writeFileAtomicSync(this.file, JSON.stringify(Object.fromEntries(seen)));
  }
}
