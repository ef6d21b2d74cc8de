import { open, stat } from 'node:fs/promises';
import { getContentType } from '../../contentTypes';
import type { AppResponse } from '../../types/addresses';
import { readRange } from './byteRange';

/** Answers a file as a stream, or the part of it that the request's `Range` asks for, so that players can seek. */
export async function fetchFile(
  path: string,
  requested: Readonly<Record<string, string>>,
): Promise<AppResponse> {
  const stats = await stat(path);
  if (!stats.isFile()) throw new Error(`Not a file: ${path}`);
  const { size } = stats;

  const range = readRange(new Headers(requested).get('range') ?? undefined, size);
  if (range === 'unsatisfiable') return { status: 416, headers: { 'content-range': `bytes */${size}` } };

  const { first, last } = range ?? { first: 0, last: size - 1 };
  const headers = {
    'content-type': getContentType(path),
    'content-length': String(last - first + 1),
    'accept-ranges': 'bytes',
  };
  if (size === 0) return { status: 200, headers };

  // Opened here: a file that cannot be read fails now, not halfway through the answer.
  const file = await open(path);
  const body = file.createReadStream({ start: first, end: last });
  if (!range) return { status: 200, headers, body };
  return { status: 206, headers: { ...headers, 'content-range': `bytes ${first}-${last}/${size}` }, body };
}
