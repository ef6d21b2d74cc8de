/** The record types that are read; [MS-PPT] describes them. */
export const RT = {
  SLIDE: 0x03ee,
  SLIDE_LIST: 0x0ff0,
  SLIDE_PERSIST: 0x03f3,
  TEXT_HEADER: 0x0f9f,
  TEXT_CHARS: 0x0fa0,
  TEXT_BYTES: 0x0fa8,
  PERSIST_DIR: 0x1772,
  NOTES: 0x03f0,
  MAIN_MASTER: 0x03f8,
  HEADERS_FOOTERS: 0x0fd9,
  HEADERS_FOOTERS_ATOM: 0x0fda,
  STRING: 0x0fba,
  SHAPE_PROPERTIES: 0xf00b,
} as const;

/** [MS-ODRAW] OfficeArtFOPT: six bytes for each property; those with a long value have it behind all of them. */
const PROPERTY = { bytes: 6, id: 0x3fff, isLong: 0x8000, drawnWords: 0xc0 } as const;

/** Behind a text, they say where in it a "*" stands for the slide's number, the day, a header or a footer. */
const FIELDS: readonly number[] = [0x0fd8, 0x0ff7, 0x0ff8, 0x0ff9, 0x0ffa, 0x1015];

const HEADER_BYTES = 8;
const CONTAINER_VERSION = 0xf;
const MAX_DEPTH = 32;

export interface PptRecord {
  readonly type: number;
  readonly instance: number;
  readonly isContainer: boolean;
  /** Where its body lies in the stream. */
  readonly start: number;
  readonly end: number;
}

/** False keeps the walk out of a container. */
type Visitor = (record: PptRecord, depth: number) => boolean;

/** Whatever lengths the records claim, nothing beyond `end` is read. */
export function readRecords(data: Buffer, start: number, end: number, visit: Visitor, depth = 0): void {
  for (
    let record = recordAt(data, start, end);
    record;
    record = recordAt(data, placeBehind(record, data, end), end)
  ) {
    if (visit(record, depth) && record.isContainer && depth < MAX_DEPTH) {
      readRecords(data, record.start, record.end, visit, depth + 1);
    }
  }
}

/** A short file is filled up with zeros before later changes are appended to it. */
function placeBehind(record: PptRecord, data: Buffer, end: number): number {
  let place = record.end;
  while (record.type === 0 && place < end && data[place] === 0) place += 1;
  return place;
}

/** The records at every depth of a range, in their order. */
export function recordsIn(data: Buffer, range: Pick<PptRecord, 'start' | 'end'>): PptRecord[] {
  const records: PptRecord[] = [];
  readRecords(data, range.start, range.end, (record) => {
    records.push(record);
    return true;
  });
  return records;
}

export function recordAt(data: Buffer, offset: number, end = data.length): PptRecord | null {
  const start = offset + HEADER_BYTES;
  if (start > end) return null;
  const word = data.readUInt16LE(offset);
  return {
    type: data.readUInt16LE(offset + 2),
    instance: word >>> 4,
    isContainer: (word & 0xf) === CONTAINER_VERSION,
    start,
    end: Math.min(end, start + data.readUInt32LE(offset + 4)),
  };
}

/** What each record says: nothing for one that is no text. A vertical tab is the line break inside a paragraph. */
export function readTexts(data: Buffer, records: readonly PptRecord[]): string[] {
  const texts: string[] = [];
  let last = -1;
  for (const [index, record] of records.entries()) {
    const { type, start, end } = record;
    const isText = type === RT.TEXT_CHARS || type === RT.TEXT_BYTES;
    if (isText) texts.push(data.toString(type === RT.TEXT_CHARS ? 'utf16le' : 'latin1', start, end));
    else texts.push(type === RT.SHAPE_PROPERTIES ? drawnWords(data, record) : '');
    if (isText) last = index;
    const text = texts[last];
    if (!text || !FIELDS.includes(type) || end - start < 4) continue;
    const place = data.readUInt32LE(start);
    // Another sign keeps the places of the fields behind it.
    if (text[place] === '*') texts[last] = `${text.slice(0, place)}\0${text.slice(place + 1)}`;
  }
  return texts.map((text) => text.replaceAll('\0', '').replace(/[\r\v]/g, '\n'));
}

/** Titles and greetings are often drawn, in curves and colours. */
function drawnWords(data: Buffer, { instance: count, start, end }: PptRecord): string {
  const valuesStart = Math.min(start + PROPERTY.bytes * count, end);
  let value = valuesStart;
  for (let at = start; at + PROPERTY.bytes <= valuesStart; at += PROPERTY.bytes) {
    const id = data.readUInt16LE(at);
    if (!(id & PROPERTY.isLong)) continue;
    const next = Math.min(end, value + data.readUInt32LE(at + 2));
    if ((id & PROPERTY.id) === PROPERTY.drawnWords) return data.toString('utf16le', value, next);
    value = next;
  }
  return '';
}

/** Where each persist id's record begins. An incremental save appends records and a directory that overrides. */
export function persistDirectory(data: Buffer): Map<number, number> {
  const offsets = new Map<number, number>();
  for (const { type, start, end } of recordsIn(data, { start: 0, end: data.length })) {
    if (type !== RT.PERSIST_DIR) continue;
    for (let at = start; at + 4 <= end; ) {
      const word = data.readUInt32LE(at);
      const firstId = word & 0xfffff;
      const count = word >>> 20;
      at += 4;
      for (let index = 0; index < count && at + 4 <= end; index += 1, at += 4) {
        offsets.set(firstId + index, data.readUInt32LE(at));
      }
    }
  }
  return offsets;
}
