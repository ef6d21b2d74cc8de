const WRAPPED = /^\s*(`{3,}|~{3,})(?:markdown|md)[ \t]*\r?\n([\s\S]*?)\r?\n?\1\s*$/i;
const FENCE = /^[ \t]*(`{3,}|~{3,})[ \t]*([^\s`]*)/gm;

const BLOCK = /^[ \t]*(?:`{3,}|~{3,})(?:markdown|md)[ \t]*$/im;

/**
 * Models often hand a whole text over as code, and all of the note would look like that. Who keeps such blocks in the note, as for
 * templates, means one more.
 */
export function withoutWrapping(text: unknown, stored = ''): unknown {
  if (BLOCK.test(stored)) return text;
  const [, fence = '', inner] = (typeof text === 'string' && WRAPPED.exec(text)) || [];
  if (inner === undefined) return text;
  // One as long without a language ends the code, and the text goes on behind it.
  const first = [...inner.matchAll(FENCE)].find(([, other]) => other?.startsWith(fence));
  return first?.[2] === '' ? text : inner;
}
