import { closeSync, openSync, readSync, statSync, truncateSync } from 'node:fs';

const HEADER_BYTES = 100;

/** SQLite opens no file whose end is missing. With empty pages in that place, all others can be read. */
export function fillCutEnd(file: string): void {
  const header = readHeader(file);
  // Two counts of changes tell whether the number of pages between them is true.
  const isTrue = header.readUInt32BE(24) === header.readUInt32BE(92);
  const pageSize = header.readUInt16BE(16);
  const length = (pageSize === 1 ? 65_536 : pageSize) * header.readUInt32BE(28);
  if (header.toString('latin1', 0, 13) !== 'SQLite format' || !isTrue) return;
  if (length > statSync(file).size) truncateSync(file, length);
}

function readHeader(file: string): Buffer {
  const header = Buffer.alloc(HEADER_BYTES);
  const descriptor = openSync(file, 'r');
  try {
    readSync(descriptor, header);
  } finally {
    closeSync(descriptor);
  }
  return header;
}
