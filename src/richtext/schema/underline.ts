/*
 * Raises Tiptap's underline mark to priority 101, ahead of extensions at the default 100.
 */
import { Underline } from '@tiptap/extension-underline';

export const NoteUnderline = Underline.extend({ priority: 101 });
