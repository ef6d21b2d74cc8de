/*
 * Tests the slash menu without its component: which text counts as a query, which commands it
 * offers and what they do to the note. Each case uses a rendered editor, and results are compared
 * as Markdown.
 */
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';
import { findSlashQuery } from './findSlashQuery';
import { matchSlashCommands, runSlashCommand } from './slashCommands';

/**
 * Inserts the whole text in one transaction, at the selection the fresh editor starts with.
 */
function typeIn(text: string, content = '') {
  const shown = renderEditor(content);
  shown.editor.view.dispatch(shown.editor.state.tr.insertText(text));
  return shown;
}

// 24 letters are the limit. In "x/" with 24 letters the "x" must still be read, or the slash would
// seem to begin the line.
it.each([
  ['/', ''],
  ['前面 /表格', '表格'],
  [`x /${'a'.repeat(24)}`, 'a'.repeat(24)],
  [`x/${'a'.repeat(24)}`, undefined],
  [`/${'a'.repeat(25)}`, undefined],
  ['12/26', undefined],
  ['/usr/bin', undefined],
  ['/h 1', undefined],
])('finds in "%s" the query %j', (text, query) => {
  expect(findSlashQuery(typeIn(text).editor)?.query).toBe(query);
});

it('finds none in code, nor where the caret only passes', () => {
  expect(findSlashQuery(typeIn('/', '```\n```').editor)).toBeNull();
  // Position 4 is right behind the slash, so the text alone would match. What is missing is the
  // typing.
  const { editor } = renderEditor('a / b');
  editor.commands.setTextSelection(4);
  expect(findSlashQuery(editor)).toBeNull();
});

it('offers nine commands at most, and none for todos where they cannot be referred to', () => {
  const { editor } = renderEditor('', { enableTodoReferences: false });
  expect(matchSlashCommands(editor, '')).toHaveLength(9);
  expect(matchSlashCommands(editor, 'TODO').map(({ id }) => id)).toEqual(['task']);
});

it.each([
  ['/h2', '## 字'],
  ['/task', '- [ ] 字'],
  ['/引用', '> 字'],
  ['/warning', '> [!warning] 字'],
  ['/hr', '---\n\n字'],
  ['前 /info', '前\n\n> [!note] 字'],
])('runs "%s" and leaves the caret where one writes on', (text, markdown) => {
  const { editor, handle } = typeIn(text);
  const slash = findSlashQuery(editor);
  runSlashCommand(editor, slash, matchSlashCommands(editor, slash?.query ?? '')[0]);
  // The sign lands wherever the command left the caret, so the expected Markdown checks both.
  editor.view.dispatch(editor.state.tr.insertText('字'));
  expect(handle.getMarkdown().replace(/ +$/gm, '').trim()).toBe(markdown);
});
