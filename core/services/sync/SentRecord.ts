import { appendFileSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { isRecord } from '../../../common/isRecord';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { calculateHash } from './utils/hash';

interface Sending {
  /** On the server. */
  readonly path: string;
  /** None for a picture, of which only the attempt is remembered. */
  readonly text?: string;
}

interface PathRecord {
  readonly sendings: Sending[];
  /** The fingerprint of the text that the server has confirmed, while nothing was sent after it. */
  arrived?: string;
}

/**
 * What this device began to send and has not found in a published index yet. After a pass that broke off, it tells the
 * device's own text on the server from that of another device. One line for each sending, so that a long pass only ever
 * appends.
 */
export class SentRecord {
  private loaded: Map<string, PathRecord> | undefined;
  private hasForgotten = false;

  constructor(private readonly file: string) {}

  /** Call it before the request. It is on the disk when this returns. */
  record(sendings: readonly Sending[]): void {
    const news = sendings.filter(({ path, text }) => {
      const known = this.byPath.get(path);
      return known?.arrived !== undefined || !known?.sendings.some((old) => old.text === text);
    });
    if (news.length === 0) return;
    appendFileSync(this.file, toLines(news), { flush: true });
    for (const sending of news) add(this.byPath, sending);
  }

  /** Call it after the request. Were the line lost in a crash, the file would be asked for or sent once more. */
  confirm({ path, text }: Sending): void {
    const known = this.byPath.get(path);
    if (!known) return;
    known.arrived = calculateHash(text);
    appendFileSync(this.file, toLines([{ path, arrived: known.arrived }]));
  }

  /** Whether the last that was sent there is this text, or for a picture anything at all, and it arrived whole. */
  hasArrived({ path, text }: Sending): boolean {
    return this.byPath.get(path)?.arrived === calculateHash(text);
  }

  has(path: string): boolean {
    return this.byPath.has(path);
  }

  hasText(path: string, text: string): boolean {
    return this.byPath.get(path)?.sendings.some((sending) => sending.text === text) ?? false;
  }

  /** Whether the server's text is one that was sent there, or a beginning of one: some servers keep half an upload. */
  isOwn(path: string, serverText: string): boolean {
    return this.findWhole(path, serverText) !== undefined;
  }

  /** What was sent there where the server's text is that or a beginning of it. */
  findWhole(path: string, serverText: string): string | undefined {
    // A letter that was cut in two reads as the replacement character.
    const beginning = serverText.replace(/\uFFFD$/, '');
    return this.byPath.get(path)?.sendings.find(({ text }) => text?.startsWith(beginning))?.text;
  }

  /** Once a published index covers the files. The disk follows at `flush`; remembering for too long does no harm. */
  forget(paths: Iterable<string>): void {
    for (const path of paths) this.hasForgotten = this.byPath.delete(path) || this.hasForgotten;
  }

  forgetTexts(path: string, isSettled: (text: string) => boolean): void {
    const known = this.byPath.get(path);
    if (!known) return;
    const left = known.sendings.filter(({ text }) => text === undefined || !isSettled(text));
    if (left.length === known.sendings.length) return;
    const isLastLeft = left.at(-1) === known.sendings.at(-1);
    if (left.length === 0) this.byPath.delete(path);
    else this.byPath.set(path, { sendings: left, arrived: isLastLeft ? known.arrived : undefined });
    this.hasForgotten = true;
  }

  flush(): void {
    if (!this.hasForgotten) return;
    if (this.byPath.size === 0) rmSync(this.file, { force: true });
    else writeFileAtomicSync(this.file, [...this.byPath].map(recordToLines).join(''));
    this.hasForgotten = false;
  }

  private get byPath(): Map<string, PathRecord> {
    this.loaded ??= readRecords(this.file);
    return this.loaded;
  }
}

function recordToLines([path, { sendings, arrived }]: [string, PathRecord]): string {
  return toLines(arrived === undefined ? sendings : [...sendings, { path, arrived }]);
}

/** The line break comes first, so that a line which a crash cut off does not spoil the next one. */
function toLines(lines: readonly (Sending | { readonly path: string; readonly arrived: string })[]): string {
  return lines.map((line) => `\n${JSON.stringify(line)}`).join('');
}

function readRecords(file: string): Map<string, PathRecord> {
  const byPath = new Map<string, PathRecord>();
  const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n') : [];
  for (const line of lines) {
    const value = jsonOrNothing(line);
    // A line that was cut off counts for nothing: its request never began.
    if (!isRecord(value) || typeof value.path !== 'string') continue;
    const { path, text, arrived } = value;
    const known = byPath.get(path);
    if (typeof arrived !== 'string') add(byPath, { path, text: typeof text === 'string' ? text : undefined });
    else if (known) known.arrived = arrived;
  }
  return byPath;
}

function add(byPath: Map<string, PathRecord>, sending: Sending): void {
  const { sendings = [] } = byPath.get(sending.path) ?? {};
  byPath.set(sending.path, { sendings: [...sendings, sending] });
}
