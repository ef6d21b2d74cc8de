const WRAPPED = /^\s*(`{3,}|~{3,})(?:markdown|md)[ \t]*\r?\n([\s\S]*?)\r?\n?\1\s*$/i;
const FIRST_FENCE = /^[ \t]*(?:`{3,}|~{3,})[ \t]*([^\s`]*)/m;

/** Models often hand a whole text over as code, and all of the note would look like that. */
export function withoutWrapping(text: unknown): unknown {
  const inner = typeof text === 'string' ? WRAPPED.exec(text)?.[2] : undefined;
  if (inner === undefined) return text;
  // One without a language ends the code, and the text goes on behind it.
  return FIRST_FENCE.exec(inner)?.[1] === '' ? text : inner;
}
