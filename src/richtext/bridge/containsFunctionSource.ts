const FUNCTION_SOURCE = /function\s*[\w$]*\s*\([^)]*\)\s*\\?\{\s*\\?\[native code\\?\]\s*\}/;

/** A function that a fault has turned into text must not reach a note. What the user wrote about one may. */
export function containsFunctionSource(documentText: string, markdown: string): boolean {
  return (
    markdown.includes('native code') &&
    FUNCTION_SOURCE.test(markdown) &&
    !documentText.includes('native code')
  );
}
