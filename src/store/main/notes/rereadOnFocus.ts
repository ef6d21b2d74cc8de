/**
 * Nobody tells a window what the stand-alone MCP server or a plugin has written, and the next word typed into the old text
 * would undo it. So the notes are read anew when the user comes back. Answers how to end it.
 */
export function rereadOnFocus(read: () => unknown): () => void {
  const reread = () => void read();
  window.addEventListener('focus', reread);
  return () => window.removeEventListener('focus', reread);
}
