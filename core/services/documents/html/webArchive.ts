import { asBuffer } from '../containers/bytes';

type Headers = ReadonlyMap<string, string>;

export interface ArchivePart {
  /** By their names in lower case. */
  readonly headers: Headers;
  /** The content type without its parameters. */
  readonly type: string;
  readonly body: Buffer;
}

/** The parts of a page that was saved as one file (RFC 2557). */
export function readWebArchive(bytes: Uint8Array): ArchivePart[] {
  const parts = splitParts(asBuffer(bytes).toString('latin1'));
  if (!parts) throw new Error('不是有效的 MHT 文件');
  return parts;
}

/** Mail programs put the page into a part of its own, beside its plain text. Nothing for a text without parts. */
function splitParts(text: string): ArchivePart[] | undefined {
  const contentType = splitHeaders(text).headers.get('content-type') ?? '';
  const boundary = /boundary\s*=\s*"?([^";]+)/i.exec(contentType)?.[1];
  if (!boundary) return undefined;
  const pieces = text.split(`--${boundary}`).slice(1);
  return pieces
    .filter((piece) => !piece.startsWith('--'))
    .flatMap((piece) => {
      const part = readPart(piece);
      return part.type.startsWith('multipart/') ? (splitParts(piece.trimStart()) ?? []) : [part];
    });
}

function readPart(piece: string): ArchivePart {
  const { headers, rest } = splitHeaders(piece);
  const [type = ''] = (headers.get('content-type') ?? '').split(';');
  const body = decodeBody(rest.replace(/\r?\n$/, ''), headers.get('content-transfer-encoding'));
  return { headers, type: type.trim().toLowerCase(), body };
}

function splitHeaders(text: string): { readonly headers: Headers; readonly rest: string } {
  const gap = /\r?\n\r?\n/.exec(text);
  const lines = text.slice(0, gap?.index).replace(/\r?\n[ \t]+/g, ' ');
  const headers = new Map<string, string>();
  for (const line of lines.split('\n')) {
    const colon = line.indexOf(':');
    if (colon > 0) headers.set(line.slice(0, colon).trim().toLowerCase(), line.slice(colon + 1).trim());
  }
  return { headers, rest: gap ? text.slice(gap.index + gap[0].length) : '' };
}

function decodeBody(text: string, transferEncoding = ''): Buffer {
  switch (transferEncoding.toLowerCase()) {
    case 'base64':
      return Buffer.from(text, 'base64');
    case 'quoted-printable':
      return decodeQuotedPrintable(text);
    default:
      return Buffer.from(text, 'latin1');
  }
}

/** `text` has one character for each byte. */
function decodeQuotedPrintable(text: string): Buffer {
  const decoded = text
    .replace(/=\r?\n/g, '')
    .replace(/(?:=[\da-f]{2}){1,1000}/gi, (run) =>
      Buffer.from(run.replaceAll('=', ''), 'hex').toString('latin1'),
    );
  return Buffer.from(decoded, 'latin1');
}
