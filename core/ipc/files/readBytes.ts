/** Takes the bytes of a file as a page sends them: as such, or as a list of numbers. */
export function readBytes(value: unknown): Uint8Array {
  if (value instanceof Uint8Array) return value;
  if (Array.isArray(value)) return Uint8Array.from(value);
  throw new Error('文件内容无效');
}
