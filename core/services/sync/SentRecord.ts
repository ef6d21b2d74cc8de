import { appendFileSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { isRecord } from '../../../common/isRecord';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

interface Sending {
  /** On the server. */
  readonly path: string;
  /** None for a picture, of which only the attempt is remembered. */
  readonly text?: string;
}

/**
 * What this device began to send and has not found in a published index yet. After a pass that broke off, it tells the
 * device's own text on the server from that of another device. One line for each sending, so that a long pass only ever
 * appends.
 */
export class SentRecord {
  private loaded: Map<string, Sending[]> | undefined;
  private hasForgotten = false;

  constructor(private readonly file: string) {}

  /** Call it before the request. It is on the disk when this returns. */
  record(sendings: readonly Sending[]): void {
    const news = sendings.filter(
      ({ path, text }) => !this.byPath.get(path)?.some((old) => old.text === text),
    );
    if (news.length === 0) return;
    appendFileSync(this.file, toLines(news), { flush: true });
    for (const sending of news) add(this.byPath, sending);
  }

  has(path: string): boolean {
    return this.byPath.has(path);
  }

  hasText(path: string, text: string): boolean {
    return this.byPath.get(path)?.some((sending) => sending.text === text) ?? false;
  }

  /** Whether the server's text is one that was sent there, or a beginning of one: some servers keep half an upload. */
  isOwn(path: string, serverText: string): boolean {
    // A letter that was cut in two reads as the replacement character.
    const beginning = serverText.replace(/\uFFFD$/, '');
    return this.byPath.get(path)?.some(({ text }) => text?.startsWith(beginning)) ?? false;
  }

  /** Once a published index covers the files. The disk follows at `flush`; remembering for too long does no harm. */
  forget(paths: Iterable<string>): void {
    for (const path of paths) this.hasForgotten = this.byPath.delete(path) || this.hasForgotten;
  }

  forgetTexts(path: string, isSettled: (text: string) => boolean): void {
    const all = this.byPath.get(path);
    const left = all?.filter(({ text }) => text === undefined || !isSettled(text));
    if (!left || left.length === all?.length) return;
    if (left.length > 0) this.byPath.set(path, left);
    else this.byPath.delete(path);
    this.hasForgotten = true;
  }

  flush(): void {
    if (!this.hasForgotten) return;
    if (this.byPath.size === 0) rmSync(this.file, { force: true });
    else writeFileAtomicSync(this.file, toLines([...this.byPath.values()].flat()));
    this.hasForgotten = false;
  }

  private get byPath(): Map<string, Sending[]> {
    this.loaded ??= readSendings(this.file);
    return this.loaded;
  }
}

/** The line break comes first, so that a line which a crash cut off does not spoil the next one. */
function toLines(sendings: readonly Sending[]): string {
  return sendings.map(({ path, text }) => `\n${JSON.stringify({ path, text })}`).join('');
}

function readSendings(file: string): Map<string, Sending[]> {
  const byPath = new Map<string, Sending[]>();
  const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n') : [];
  for (const sending of lines.map(readLine)) if (sending) add(byPath, sending);
  return byPath;
}

/** A line that was cut off counts for nothing: its request never began. */
function readLine(line: string): Sending | null {
  const value = jsonOrNothing(line);
  if (!isRecord(value) || typeof value.path !== 'string') return null;
  return { path: value.path, text: typeof value.text === 'string' ? value.text : undefined };
}

function add(byPath: Map<string, Sending[]>, sending: Sending): void {
  byPath.set(sending.path, [...(byPath.get(sending.path) ?? []), sending]);
}
