/*
 * Stores vectors as bytes and reads them back, from blobs or from JSON text. The byte order is
 * fixed, so a blob reads the same on any machine.
 */
import { endianness } from 'node:os';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

const FLOAT_BYTES = 4;
const isLittleEndian = endianness() === 'LE';

/** 32-bit floats, little-endian. */
export function vectorToBlob(vector: ArrayLike<number>): Buffer {
  const blob = Buffer.from(Float32Array.from(vector).buffer);
  return isLittleEndian ? blob : blob.swap32();
}

/** Copies nothing where the bytes can be read in place: a search reads thousands. */
export function blobToVector(blob: Buffer): Float32Array {
  const length = Math.floor(blob.length / FLOAT_BYTES);
  // A Float32Array must start at a multiple of 4 bytes, or its constructor throws. The view shares
  // memory with the blob, so writing to one changes the other.
  if (isLittleEndian && blob.byteOffset % FLOAT_BYTES === 0) {
    return new Float32Array(blob.buffer, blob.byteOffset, length);
  }
  return Float32Array.from({ length }, (_, index) => blob.readFloatLE(index * FLOAT_BYTES));
}

export function jsonToVector(text: string): Float32Array | null {
  const values = jsonOrNothing(text);
  return Array.isArray(values) ? Float32Array.from(values) : null;
}
