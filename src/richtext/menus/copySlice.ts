import type { Slice } from '@tiptap/pm/model';
import type { EditorView } from '@tiptap/pm/view';

/** Both forms that the keys copy. An empty text leaves the clipboard as it is. */
export async function copySlice(view: EditorView, slice: Slice): Promise<void> {
  const { text, dom } = view.serializeForClipboard(slice);
  if (!text && !dom.querySelector('img')) return;
  const forms = { 'text/plain': text, 'text/html': dom.innerHTML };
  const blobs = Object.entries(forms).map(([type, form]) => [type, new Blob([form], { type })]);
  await navigator.clipboard?.write([new ClipboardItem(Object.fromEntries(blobs))]);
}
