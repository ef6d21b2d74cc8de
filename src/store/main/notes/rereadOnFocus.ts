/**
 * Not every change is announced at once, or at all, and the next word typed into the old text would replace it. So the notes
 * are read anew when the user comes back. Answers how to end it.
 */
export function rereadOnFocus(read: () => unknown): () => void {
  const reread = () => void read();
  window.addEventListener('focus', reread);
  return () => window.removeEventListener('focus', reread);
}
