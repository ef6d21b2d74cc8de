const MAX_NAME_CHARS = 64;

/** The history may hold ids and names of another provider, with characters that are refused elsewhere. */
export function toPlainId(id: string): string {
  return id.replace(/[^\w-]/g, '_');
}

export function toPlainName(name: string): string {
  return toPlainId(name).slice(0, MAX_NAME_CHARS);
}
