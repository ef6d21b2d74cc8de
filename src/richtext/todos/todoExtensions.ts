/*
 * Sets up the task item, which looks up its note only when asked, and adds the list embed only if
 * linking is on.
 */
import type { AnyExtension } from '@tiptap/core';
import { LinkedTaskItem } from './LinkedTaskItem';
import { readSourceNote } from './readSourceNote';
import { TodoListEmbed } from './TodoListEmbed';

export function todoExtensions(noteId: number | string | null, linking: boolean): AnyExtension[] {
  const taskItem = LinkedTaskItem.configure({ linking, getSourceNote: () => readSourceNote(noteId) });
  return linking ? [taskItem, TodoListEmbed] : [taskItem];
}
