import path from 'node:path';
import { startOfText } from '../../../common/cutText';
import { findExtension } from '../attachments/fileName';

const MAX_LENGTH = 80;

/** What a note's files are called, without an extension. */
export function toBaseName(title: unknown): string {
  // A name such as ".NET" would hide the file.
  return startOfText(removeForbidden(title).replace(/^\.+/, ''), MAX_LENGTH) || 'note';
}

/** What an attachment is called outside of the program, where its stored name says nothing to people. */
export function toAttachmentName(shownName: unknown, storedName: string): string {
  const name = (removeForbidden(shownName || storedName) || 'note').replace(/^\.+|[. ]+$/g, '') || '附件';
  const extension = findExtension(name);
  const stem = startOfText(name.slice(0, name.length - extension.length), MAX_LENGTH);
  const storedExtension = path.extname(storedName).toLowerCase();
  // In "report v1.2" and "1.合同" the dot belongs to a number.
  return stem + extension + (extension.toLowerCase() === storedExtension ? '' : storedExtension);
}

/** Some systems forbid these letters in names, and line breaks help nowhere. */
function removeForbidden(text: unknown): string {
  return String(text ?? '')
    .replace(/[\\/:*?"<>|\p{Cc}]+/gu, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

/** Gives out each name once. Letter case doesn't tell two names apart, as it doesn't on Windows and macOS. */
export class UniqueNames {
  private readonly taken = new Set<string>();
  /** Where to go on counting: thousands of notes can be untitled. */
  private readonly lastNumbers = new Map<string, number>();

  take(fileName: string): string {
    const { name, ext } = path.parse(fileName);
    const wanted = fileName.toLowerCase();
    let number = this.lastNumbers.get(wanted) ?? 1;
    let free = fileName;
    while (this.taken.has(free.toLowerCase())) free = `${name} (${++number})${ext}`;
    this.taken.add(free.toLowerCase());
    this.lastNumbers.set(wanted, number);
    return free;
  }
}
