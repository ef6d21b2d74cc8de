/** A file for tests, whose document makes files that can't tell their bytes. */
export function makeFile(name: string, content: string | Uint8Array<ArrayBuffer> = 'text', type = ''): File {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  return Object.assign(new File([content], name, { type }), { arrayBuffer: async () => bytes });
}
