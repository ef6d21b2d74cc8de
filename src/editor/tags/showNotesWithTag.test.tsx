/*
 * Checks that a click on a tag either filters the notes or opens a search in their texts, and that
 * the other way stays untouched.
 */
import { expect, it } from 'vitest';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { showNotesWithTag } from './showNotesWithTag';

it.each([
  ['filters by a tag that notes carry', 'work', 'tag:work', undefined],
  ['filters by one that has others below it', 'read', 'tag:read', undefined],
  ['searches for one that only texts hold', 'wor', '', '#wor'],
])('%s', (_what, tag, filter, search) => {
  // `read` counts through `read/novels`, but `wor` doesn't through `work`, as no slash follows.
  const notes = [{ id: 1, tags: ['work', 'read/novels'] }] as unknown as readonly PageNote[];
  useStore.setState({ notes, searchQuery: '', noteSearchRequest: null });
  showNotesWithTag(tag);
  expect(useStore.getState().searchQuery).toBe(filter);
  expect(useStore.getState().noteSearchRequest?.query).toBe(search);
});
