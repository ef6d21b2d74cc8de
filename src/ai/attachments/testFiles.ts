/** A file for tests, whose document makes files that can't tell their text. */
export function makeFile(name: string, content: string | Uint8Array<ArrayBuffer> = 'text', type = ''): File {
  return Object.assign(new File([content], name, { type }), { text: async () => String(content) });
}
