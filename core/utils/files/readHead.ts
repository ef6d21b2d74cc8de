import { open } from 'node:fs/promises';

const HEAD_BYTES = 64 * 1024;

/** What a file begins with. Nothing of one that can't be read. */
export async function readHead(file: string): Promise<Buffer> {
  const handle = await open(file).catch(() => undefined);
  try {
    const read = await handle?.read(Buffer.alloc(HEAD_BYTES), 0, HEAD_BYTES, 0);
    return read?.buffer.subarray(0, read.bytesRead) ?? Buffer.alloc(0);
  } finally {
    await handle?.close();
  }
}
