import { afterComingBack } from '../../../utils/dom/afterPress';

/**
 * Not every change is announced at once, or at all, and the next word typed into the old text would replace it. So the notes
 * are read anew when the user comes back. Answers how to end it.
 */
export function rereadOnFocus(read: () => unknown): () => void {
  let cancel = () => {};
  const reread = () => {
    cancel();
    cancel = afterComingBack(read);
  };
  window.addEventListener('focus', reread);
  return () => {
    cancel();
    window.removeEventListener('focus', reread);
  };
}
