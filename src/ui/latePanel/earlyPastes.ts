/** What the clipboard held. Unlike the browser's own record of that, it can be sent to another window. */
interface Paste {
  readonly texts: ReadonlyMap<string, string>;
  readonly files: readonly File[];
}

/** A letter that nothing draws stands for each one in the text: the first field of a new window can be seen. */
const FIRST_SIGN = 0xe0200;
const SIGN = /([\u{e0200}-\u{e0fff}])/u;
const pastes = new Map<string, Paste>();

/** Keeps what is pasted in a field of early words for the place that opens: the field itself takes nothing but plain text. */
export function keepPastes(area: HTMLTextAreaElement): void {
  let isPlain = false;
  area.addEventListener('keydown', ({ key, shiftKey }) => {
    isPlain = shiftKey && key !== 'Insert';
  });
  area.addEventListener('paste', (event) => {
    if (!event.clipboardData || event.defaultPrevented || isPlain) return;
    event.preventDefault();
    const sign = keep(readPaste(event.clipboardData));
    area.setRangeText(sign, area.selectionStart, area.selectionEnd, 'end');
  });
}

/** Writes the words, and pastes what stands among them as if its key were pressed now. */
export async function writeWithPastes(words: string, field: Element, write: (text: string) => void) {
  for (const part of words.split(SIGN)) {
    const paste = pastes.get(part);
    if (paste) await null; // A rich text hears only now of what was written before.
    if (paste && !field.dispatchEvent(toEvent(paste))) continue;
    const text = toPlainText(part);
    if (text !== '') write(text);
  }
}

/** For words that go into no field. */
export function splitAtPastes(words: string): readonly (string | DataTransfer)[] {
  return packPastes(words).map((part) => (typeof part === 'string' ? part : toClipboard(part)));
}

function toPlainText(words: string): string {
  const read = (sign: string) => pastes.get(sign)?.texts.get('text/plain')?.replaceAll('\r\n', '\n');
  return words.replace(new RegExp(SIGN, 'gu'), (sign) => read(sign) ?? '');
}

/** For another window. */
export function packPastes(words: string): readonly (string | Paste)[] {
  return words.split(SIGN).map((part) => pastes.get(part) ?? part);
}

export function unpackPastes(parts: readonly (string | Paste)[]): string {
  return parts.map((part) => (typeof part === 'string' ? part : keep(part))).join('');
}

function keep(paste: Paste): string {
  const sign = String.fromCodePoint(FIRST_SIGN + pastes.size);
  pastes.set(sign, paste);
  return sign;
}

function readPaste(clipboard: DataTransfer): Paste {
  const types = clipboard.types.filter((type) => type !== 'Files');
  return {
    texts: new Map(types.map((type) => [type, clipboard.getData(type)])),
    files: [...clipboard.files],
  };
}

function toEvent(paste: Paste): ClipboardEvent {
  const clipboardData = toClipboard(paste);
  return new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
}

function toClipboard({ texts, files }: Paste): DataTransfer {
  const clipboard = new DataTransfer();
  for (const [type, text] of texts) clipboard.setData(type, text);
  for (const file of files) clipboard.items.add(file);
  return clipboard;
}
