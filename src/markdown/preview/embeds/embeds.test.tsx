/*
 * Checks how ![[…]] is filled with the text of another note. Notes come from two stores: the list
 * on the page, and the link graph, which can know more notes than the list shows. hold fills both
 * before each test, and a test calls it again where they should differ or change later.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { startFakeCore } from '../../../api/fakeCore';
import { useLinkGraphStore } from '../../../store/linkGraphStore';
import { toPageNote } from '../../../store/main/notes/noteList';
import { useStore } from '../../../store/useStore';
import { renderPreview } from '../renderPreview';

/**
 * The first note holds what could go wrong when it is embedded: $& and $' have a meaning in the
 * replacement text of String.replace, one embed stands in running text, and another in code.
 */
const notes = [
  noteRecord({
    id: 1,
    title: 'Note',
    content: "costs $& and $' ![[Other]]\n\n`![[code]]`\n\n## Part\n\nend",
  }),
  noteRecord({ id: 2, title: 'Board', content: '{}', note_type: 'whiteboard' }),
  noteRecord({ id: 3, title: 'Other', content: 'far away' }),
].map(toPageNote);

/**
 * With one argument both stores know the same notes. With two, the list holds fewer than the
 * graph, as during a search.
 */
function hold(held: typeof notes, all = held) {
  useStore.setState({ notes: held });
  useLinkGraphStore.getState().rebuildFromNotes(all);
}

beforeEach(() => hold(notes));
afterEach(() => vi.unstubAllGlobals());

// Titles and headings are found whatever their case: note#part finds "Part" in "Note", but keeps
// the spelling of the link in its label. A title that looks like HTML must come out as plain text.
it.each([
  ['![[Missing]]', '📄Missing（未找到）'],
  ['![[Missing#Part]]', '📄Missing > Part（未找到）'],
  ['![[Board]]', '🗒Board（白板，暂不支持嵌入）'],
  ['![[note#Nope]]', '📄note > Nope（章节未找到）'],
  ['![[note#part]]', '📄note > partPart end'],
  ['![[<img src=x onerror=a()>]]', '📄<img src=x onerror=a()>（未找到）'],
])('fills %s', (markdown, text) => {
  const { find } = renderPreview(markdown);
  expect(find('.markdown-wiki-link-embed').textContent?.trim().replace(/\s+/g, ' ')).toBe(text);
});

// The embed inside the embedded note becomes a mere link to Other, so notes that embed each other
// can't go on without end. The one in code stays text.
it('embeds one level deep, and texts as they are', () => {
  const { find, container } = renderPreview('![[Note]]');
  const body = find('.markdown-wiki-link-embed-body');
  expect(body.querySelector('p')?.textContent).toBe('costs $& and $’ Other');
  expect(body.querySelector('code')?.textContent).toBe('![[code]]');
  expect(body.querySelector<HTMLElement>('.markdown-wiki-link')?.dataset.wikiTarget).toBe('Other');
  expect(container.querySelectorAll('.markdown-wiki-link-embed')).toHaveLength(1);
});

// Only the graph knows Other here, so its text has to come from the core, which takes a moment.
// The fetched note must not be added to the list, where it would turn up among the results.
it('finds notes that a search has left out of the list, and leaves the list alone', async () => {
  startFakeCore({
    'note:get-by-id': (id) => ({ success: true, data: noteRecord({ ...notes[2], id, tags: '' }) }),
  });
  const found = notes.slice(0, 1);
  hold(found, notes);
  const { find, change } = renderPreview('![[other]]');
  const body = () => find('.markdown-wiki-link-embed-body').textContent;
  await waitFor(() => expect(body()).toContain('far away'));
  change('![[other]] and more');
  expect(body()).toContain('far away'); // at once: it must not flicker while one types
  expect(useStore.getState().notes).toBe(found);
});

// The text itself doesn't change, so the embed has to be drawn again because the stores did.
it('fills in notes that the page hears of later', () => {
  hold([]);
  const { find } = renderPreview('![[Other]]');
  expect(find('.markdown-wiki-link-embed').textContent).toContain('未找到');
  act(() => hold(notes));
  expect(find('.markdown-wiki-link-embed-body').textContent).toContain('far away');
});
