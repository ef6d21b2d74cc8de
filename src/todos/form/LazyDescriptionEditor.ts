import { lazily } from '../../utils/lazily';

/** The editor draws todos, and their dialogs hold it. */
export const LazyDescriptionEditor = lazily(() => import('../../richtext/WYSIWYGEditor'), 'default');

/** A dialog in which Tab leads to the description comes with its editor, or the words typed there would go nowhere. */
export async function withEditor<Dialog>(dialog: Promise<Dialog>): Promise<Dialog> {
  await LazyDescriptionEditor.load();
  return dialog;
}
