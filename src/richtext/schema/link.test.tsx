/*
 * Types into a rendered editor and compares the Markdown it hands back, so that link rules, undo
 * and the caret plugin are tried together. Positions count from 1, before the first letter.
 */
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';
import { isAtLink } from '../menus/linkCommands';
import { typeInto } from './testTyping';

it('links a typed address of the program when its line ends, and what follows is no part of it', () => {
  const { editor, handle } = renderEditor('');
  typeInto(editor, '见 app://todo/7\n好');
  expect(handle.getMarkdown()).toBe('见 [app://todo/7](<app://todo/7>)\n\n好');
  // One letter, a blank and the 12 characters of the address put the end of the link at 1 + 14 =
  // 15.
  editor.commands.setTextSelection(15);
  typeInto(editor, '，等');
  expect(handle.getMarkdown()).toBe('见 [app://todo/7](<app://todo/7>)，等\n\n好');
});

it('links an address anew that was written on, and no words with another target', () => {
  const { editor, handle } = renderEditor('[www.a.org](<https://www.a.org/>) [www.b.org](<https://c.org/>)');
  editor.commands.setTextSelection(10);
  typeInto(editor, '/x，');
  // The first address has grown to 12 characters with its comma, so the second one ends at 1 + 12
  // + 1 + 9 = 23.
  editor.commands.setTextSelection(23);
  typeInto(editor, '/y，');
  expect(handle.getMarkdown()).toBe(
    '[www.a.org/x](<https://www.a.org/x>)， [www.b.org](<https://c.org/>)/y，',
  );
});

it('gives a typed address back with one undo', () => {
  const { editor, handle } = renderEditor('');
  typeInto(editor, '见https://a.org/x，');
  // Only the link is undone; the address and the comma stay as text.
  editor.commands.undo();
  typeInto(editor, '好');
  expect(handle.getMarkdown()).toBe('见https://a.org/x，好');
});

it('takes the link for the one that is meant while the caret was only put behind it', () => {
  const { editor } = renderEditor('[文档](<https://a.org/>)');
  editor.commands.setTextSelection(3);
  expect(isAtLink(editor)).toBe(true);
  typeInto(editor, '，');
  // Undoing changes the document as typing does, and with every such change the plugin forgets its
  // link.
  editor.commands.undo();
  expect(isAtLink(editor)).toBe(false);
});

it('gives the browser no address that hides its site, and keeps it as it stands', () => {
  const text = '[a](<https://bank.com\u3164.evil.com>)';
  const { editor, handle } = renderEditor(text);
  // U+3164 looks like a blank, so the target is rendered in `data-stored-href` alone.
  expect(editor.view.dom.querySelector('a')?.hasAttribute('href')).toBe(false);
  editor.commands.insertContentAt(2, 'b');
  expect(handle.getMarkdown()).toBe(`${text}b`);
});
