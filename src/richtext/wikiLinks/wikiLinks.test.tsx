/*
 * Checks the ranking of titles and the placing of the menu as plain functions, then the links and
 * the menu in a rendered editor. Notes come from the shared link graph store, which is filled
 * before the editor opens where a test needs them. Edits are dispatched as transactions inside an
 * async `act`, so the rescan in its microtask has run before the links are read from the DOM.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { useLinkGraphStore } from '../../store/linkGraphStore';
import { renderEditor } from '../editor/renderEditor';
import { isAtUndoBaseline } from '../editor/undoBaseline';
import { placeSuggestions } from './placeSuggestions';
import { suggestionEntries } from './suggestionEntries';

function setTitles(...titles: readonly string[]): void {
  const { rebuildFromNotes } = useLinkGraphStore.getState();
  act(() =>
    rebuildFromNotes(titles.map((title, id) => ({ id: id + 1, title, content: '', note_type: 'markdown' }))),
  );
  // The store outlives a test, so it is emptied again.
  onTestFinished(() => act(() => rebuildFromNotes([])));
}

function open(content: string) {
  const { editor, handle } = renderEditor(content);
  // Without positions the text goes in at the caret; an empty text with two positions deletes what
  // lies between.
  const write = (text: string, from = editor.state.selection.from, to = from) =>
    act(async () => editor.view.dispatch(editor.state.tr.insertText(text, from, to)));
  const links = (selector = 'a') =>
    [...editor.view.dom.querySelectorAll<HTMLElement>(selector)].map(({ dataset }) => dataset.wikiTarget);
  editor.view.focus();
  return { editor, write, links, stored: handle.getMarkdown };
}

// For "bet", Beta scores 1000 and alphabet 995, as the match starts at index 5. For "at", both
// titles score 2 by their letters alone and keep their given order. "BETA" equals a title but for
// its case, so no new note is offered.
it.each([
  ['', ['Alpha note', 'Beta', 'alphabet']],
  ['bet', ['Beta', 'alphabet', '+bet']],
  [' an ', ['Alpha note', '+an']],
  ['at', ['Alpha note', 'alphabet', '+at']],
  ['BETA', ['Beta']],
])('suggests for %j', (query, expected) => {
  const entries = suggestionEntries(query, ['Alpha note', 'Beta', 'Beta', 'alphabet']);
  expect(entries.map(({ title, isCreate }) => (isCreate ? `+${title}` : title))).toEqual(expected);
});

// With room on all sides the menu starts 4 below the caret's bottom, 120 + 4 = 124. Beside a box
// to avoid it starts 8 past the right edge, 286 + 8 = 294, or goes to the left where the right is
// too narrow.
it.each([
  [100, 100, null, { left: 100, top: 124 }],
  [900, 560, null, { left: 672, top: 472 }],
  [100, 100, { left: 90, right: 286, top: 90, bottom: 400 }, { left: 294, top: 124 }],
  [600, 100, { left: 590, right: 786, top: 90, bottom: 400 }, { left: 262, top: 124 }],
])('places the menu for a caret at %i, %i', (left, top, avoid, expected) => {
  const caret = { left, right: left, top, bottom: top + 20 };
  expect(placeSuggestions(caret, 2, avoid, { innerWidth: 1000, innerHeight: 600 })).toEqual(expected);
});

it('keeps the marks in step with the text, outside undo', async () => {
  // Position 11 is the end of the code, so "[[a]]" becomes code and no link. Position 7 follows
  // "Plan", and deleting 10 to 11 takes the last bracket of "[[Planet]]". Of the three links
  // written next, only the last is neither an embed nor without a title.
  const { editor, write, links, stored } = open('[[Plan]] `x`');
  await write('[[a]]', 11);
  await write('et', 7);
  expect(links()).toEqual(['Planet']);
  await write('', 10, 11);
  await write('![[b]] [[#c]] [[d|e]] ', 1);
  expect(links()).toEqual(['d']);
  await act(async () => {
    while (!isAtUndoBaseline(editor)) editor.commands.undo();
  });
  expect([links(), stored()]).toEqual([['Plan'], '[[Plan]] `x`']);
});

it('shows which links lead nowhere, as notes come and go', () => {
  setTitles('plan');
  const { links } = open('[[Plan]] [[Road]]');
  expect(links('.markdown-wiki-link-not-found')).toEqual(['Road']);
  setTitles('Road');
  expect(links('.markdown-wiki-link-not-found')).toEqual(['Plan']);
});

// Three entries are open after "[[读": two titles and the new note. Up from the first wraps to the
// new note, and Up again reaches 读后感. Later the caret stands inside the closed link, where a
// choice replaces the title up to "|" and keeps the alias.
it('completes a title by the keys, but not by the Enter of an input method', async () => {
  setTitles('读书', '读后感');
  const { editor, write, stored } = open('');
  await write('[[读');
  fireEvent.keyDown(window, { key: 'Enter', isComposing: true });
  fireEvent.keyDown(window, { key: 'ArrowUp' });
  expect(screen.getByRole('option', { selected: true }).textContent).toBe('新建笔记 “读”');
  fireEvent.keyDown(window, { key: 'ArrowUp' });
  fireEvent.keyDown(window, { key: 'Enter' });
  expect([stored(), screen.queryByRole('listbox')]).toEqual(['[[读后感]]', null]);

  await write('|别名', 6);
  act(() => void editor.commands.setTextSelection(4));
  expect(screen.queryByRole('listbox')).toBeNull();
  await write('书');
  fireEvent.keyDown(window, { key: 'Tab' });
  expect(stored()).toBe('[[读书|别名]]');
});
