/*
 * Runs the rich text editor under fake timers and checks what its host sees: when it is told of
 * the text, how the Markdown is spelled, and what undo, redo, content from outside and link
 * renames do to it. A typical case renders an editor, edits by commands or transactions, lets time
 * pass, and compares getMarkdown or the calls of onChange. Undo steps belong to a note's id and
 * outlive its editor, so several cases leave a note and open it again.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { useLayoutEffect, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SECTION_FLASH } from '../editor/wikiTargets/SectionJump';
import { addStep, addStepPastEditor, beginSteps, endRichTextStep } from '../markdown/history/textHistories';
import { announceLinkRename } from '../store/main/notes/renameNotices';
import { flushEditorSaves } from '../store/saving/saveBarrier';
import { renderInPage } from '../theme/renderInPage';
import { renderEditor } from './editor/renderEditor';
import WYSIWYGEditor from './WYSIWYGEditor';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Wrapped in `act`, so that the React updates which a timer sets off are done before the next
 * check.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
/**
 * Sent to the editor's own element, so its key handling is under test too: z undoes, y redoes, and
 * a digit sets the level of a heading.
 */
const press = ({ view }: Editor, key: string) => fireEvent.keyDown(view.dom, { key, ctrlKey: true });
const banner = () => screen.queryByText('远端有新版本，未合并到当前编辑');

function typeAtEnd({ view, state }: Editor, text: string): void {
  // One less than the size is still inside the last block. For 'a' the size is 3, and position 2
  // is right behind the letter.
  act(() => view.dispatch(state.tr.insertText(text, state.doc.content.size - 1)));
}

it('tells of edits after a pause, and also when there is none', () => {
  const { editor, onChange } = renderEditor('a');
  typeAtEnd(editor, 'b');
  pass(119);
  expect(onChange).not.toHaveBeenCalled();
  pass(1);
  expect(onChange.mock.calls).toEqual([['ab']]);

  // Keys 100 ms apart leave no pause of 120 ms. The one call with all three letters comes between
  // 200 ms, when the e is typed, and 300 ms, so the wait has an upper limit.
  for (const key of 'cde') {
    typeAtEnd(editor, key);
    pass(100);
  }
  expect(onChange.mock.calls).toEqual([['ab'], ['abcde']]);
});

it('answers the text at once, and then does not tell of it', () => {
  const { editor, handle, onChange } = renderEditor('__a__\n\nb');
  expect(handle.getMarkdown()).toBe('__a__\n\nb');
  typeAtEnd(editor, 'c');
  // Reading the text also settles the waiting call: the caller has the text already, so onChange
  // stays silent even after 1000 ms.
  expect(handle.getMarkdown()).toBe('__a__\n\nbc');
  pass(1000);
  expect(onChange).not.toHaveBeenCalled();
});

type Opened = ReturnType<typeof renderEditor>;
it.each<[string, (opened: Opened) => unknown]>([
  ['another note', ({ show }) => show({ noteId: 2, content: 'other', onChange: () => {} })],
  ['its end', ({ unmount }) => unmount()],
  ['the save of the page', () => flushEditorSaves()],
  ['a change from outside', ({ show }) => show({ content: 'remote' })],
])('hands a waiting key to its own host before %s', async (_, happen) => {
  // No time passes between the key and the event, so the key is still waiting. In the first row
  // onChange is swapped along with the note, and the old one must get 'ab'.
  const opened = renderEditor('a');
  typeAtEnd(opened.editor, 'b');
  await happen(opened);
  expect(opened.onChange.mock.calls).toEqual([['ab']]);
});

it('is left as it is by the echo of its own text', () => {
  const { editor, show } = renderEditor('a');
  typeAtEnd(editor, 'b');
  pass(120);
  typeAtEnd(editor, 'c');
  const { state } = editor;
  show({ content: 'ab' });
  pass(1);
  // Compares identity, not content: even replacing the document with an equal one would fail. The
  // echo 'ab' is older than the 'abc' in the editor and must not take the c away.
  expect(editor.state.doc).toBe(state.doc);
  expect(banner()).toBeNull();
});

it('takes in a change from outside, which is no edit and cannot be undone', () => {
  const { editor, handle, onChange, show } = renderEditor('old text');
  // Takes out 'old ' and accounts for the single call of onChange; the text from outside adds
  // none.
  act(() => editor.commands.deleteRange({ from: 1, to: 5 }));
  pass(120);
  show({ content: '__new__ one' });
  expect(handle.getMarkdown()).toBe('__new__ one');
  pass(1000);
  expect(onChange).toHaveBeenCalledTimes(1);

  typeAtEnd(editor, '!');
  // Three undos for one typed mark: the two extra ones must reach neither the outside change nor
  // the deletion before it.
  for (let times = 0; times < 3; times++) press(editor, 'z');
  expect(handle.getMarkdown()).toBe('__new__ one');
});

it('begins with what its host takes in while it appears: who types at once would replace that', () => {
  const Host = () => {
    const [content, setContent] = useState('old');
    // A layout effect runs before the browser paints, so the content changes while the editor is
    // still appearing.
    useLayoutEffect(() => setContent('new'), []);
    return <WYSIWYGEditor content={content} />;
  };
  renderInPage(<Host />);
  expect(screen.getByRole('textbox').textContent).toBe('new');
});

it('goes on where another editor was left, in the spelling of that time, and takes what has changed since for one step', () => {
  const noteId = 72;
  const open = (content: string) => {
    beginSteps(noteId, content);
    return renderEditor(content, { noteId });
  };
  const first = open('* [[Road]]\n\n__two__');
  for (const key of '!?') {
    typeAtEnd(first.editor, key);
    // A long pause between the keys makes each of them an undo step of its own.
    pass(1000);
  }
  press(first.editor, 'z');
  first.unmount();
  announceLinkRename({ oldTitle: 'Road', newTitle: 'Street' });

  const texts = ['* [[Street]]\n\n**two!**', '* [[Street]]\n\n__two__'];
  const later = `${texts[0]}\n\n__three__`;
  // Records a change that was made while no editor was open, so the next one starts with it as its
  // latest step.
  addStepPastEditor(noteId, texts[0] ?? '', later);
  const { editor, handle } = open(later);
  const go = (key: string) => {
    press(editor, key);
    return handle.getMarkdown();
  };
  // The first undo drops the third paragraph and the second the '!'; the last has nothing left to
  // do. The paragraph that was typed in is spelled with `**`, and its `__` comes back with the
  // text from before.
  expect([...'zzz'].map(go)).toEqual([...texts, texts[1]]);
  expect([...'yyyy'].map(go)).toEqual([texts[0], later, later, later]);
});

/** As the assistant does it, with the user's yes. */
function openForAssistant(noteId: number, text: string) {
  beginSteps(noteId, text);
  const { editor, handle, show, unmount } = renderEditor(text, { noteId });
  const change = (content: string) => {
    // Closes the step that typing has open, so that the assistant's change can be undone apart
    // from it. The step is recorded before the editor is shown the same text.
    endRichTextStep(noteId);
    addStep(noteId, content);
    show({ content });
    pass(1);
  };
  const tick = (isDone: boolean) => {
    const to = { name: 'a', isDone };
    // A tick goes the way of a link rename: `from` and `to` differ in `isDone` alone.
    act(() => handle.renameLinks({ reference: 't', from: { ...to, isDone: !isDone }, to }));
  };
  const go = (key: string) => {
    press(editor, key);
    return handle.getMarkdown();
  };
  return { editor, handle, change, tick, go, unmount };
}

it('undoes one by one what the assistant has changed in a row', () => {
  const texts = ['* one', '* ONE', '* ONE\n\n__two__', '* one\n\n__TWO__'] as const;
  const { change, go } = openForAssistant(75, texts[0]);
  for (const text of texts.slice(1)) change(text);
  // Three undos walk from the third text back to the first, and three redos walk forward to the
  // last.
  expect([...'zzzyyy'].map(go)).toEqual([...texts.slice(0, 3).reverse(), ...texts.slice(1)]);
});

it('spells all as before the assistant changed it, also what is written after an undo', () => {
  const { editor, handle, change, go } = openForAssistant(78, '1) one\n2) two\n\nthree');
  typeAtEnd(editor, '?');
  // Changes the list's marks from `1)` to `1.` as well as its words, so the undo has to restore
  // both.
  change('1. one\n2. two 2\n\nthree?');
  expect(go('z')).toBe('1) one\n2) two\n\nthree?');
  typeAtEnd(editor, '!');
  expect(handle.getMarkdown()).toBe('1) one\n2) two\n\nthree?!');
});

it('still knows how all was spelled when so much was written since that the first steps are forgotten', () => {
  const { editor, change, go } = openForAssistant(79, 'one');
  for (let step = 0; step < 40; step++) {
    typeAtEnd(editor, '.');
    pass(1000);
  }
  change('* ONE');
  for (let step = 0; step < 40; step++) {
    typeAtEnd(editor, '.');
    pass(1000);
  }
  // Of the 42 undos, 39 take dots off the assistant's text, the 40th leaves '* ONE', the 41st
  // brings back 'one' with its 40 dots, and the 42nd takes off one of those.
  const texts = Array.from({ length: 42 }, () => go('z'));
  expect(texts.slice(39)).toEqual(['* ONE', `one${'.'.repeat(40)}`, `one${'.'.repeat(39)}`]);
});

it('goes back to the first spelling also past steps that change nothing in sight', () => {
  const { editor, handle, change, go } = openForAssistant(80, '1) one\n\n__two__');
  // Alters the spelling alone: the document looks the same, yet it has to count as a step that
  // undo can return from.
  change('1) one\n\n**two**');
  change('1. one\n2. new\n\n**two**');
  // Each round types a letter and deletes it again, which leaves steps in the history without a
  // visible difference. The two undos below use these up, so the next letter is typed on the
  // assistant's last text.
  for (let typo = 0; typo < 2; typo++) {
    typeAtEnd(editor, 'q');
    act(() =>
      editor.commands.deleteRange({
        from: editor.state.doc.content.size - 2,
        to: editor.state.doc.content.size - 1,
      }),
    );
    pass(1000);
  }
  [...'zz'].forEach(go);
  typeAtEnd(editor, '!');
  expect(handle.getMarkdown()).toBe('1. one\n2. new\n\n**two!**');
  expect([...'zzz'].map(go)).toEqual(['1. one\n2. new\n\n**two**', '1) one\n\n**two**', '1) one\n\n__two__']);
});

it('spells all as the assistant did, also when the step before is gone because its words were replaced', () => {
  const text = (name: string, rest: string) => `* [ ] [${name}](app://todo/t)\n\n${rest}`;
  const { editor, handle, change, go } = openForAssistant(81, text('mk', 'one'));
  // Turns 'mk' into 'milk' inside the link's name. The later rename replaces that whole name, so
  // nothing of this step is left to undo.
  act(() => editor.commands.insertContentAt(4, 'il'));
  change(text('milk', '__one__\n\n* two'));
  const from = { name: 'milk', isDone: false };
  act(() => handle.renameLinks({ reference: 't', from, to: { ...from, name: 'bread' } }));
  [...'zz'].forEach(go);
  // The name stays 'bread' through undo and redo, as a rename is no step of its own.
  expect(go('y')).toBe(text('bread', '__one__\n\n* two'));
});

it('keeps the spelling of what the assistant has changed before it changed only the tags', () => {
  const text = '* ONE\n\n__two__\n\nthree';
  const { change, unmount } = openForAssistant(77, 'one');
  change(text);
  // The same text once more, as when only the tags differ. This must not cost the spelling that
  // the first change brought, which is checked in a new editor.
  change(text);
  unmount();
  const { editor, handle } = renderEditor(text, { noteId: 77 });
  typeAtEnd(editor, '!');
  expect(handle.getMarkdown()).toBe(`${text}!`);
});

it('undoes what the assistant has ticked, and leaves what was ticked elsewhere meanwhile', () => {
  const text = (word: string, mark: string) => `- [ ] ${word}\n- [${mark}] [a](app://todo/t)`;
  const { change, tick, go } = openForAssistant(76, text('one', ' '));
  change(text('two', ' '));
  tick(true);
  change(text('three', 'x'));
  // The tick was made outside the steps, so every text comes back with 'x', also those that were
  // written before it.
  expect([...'zzyy'].map(go)).toEqual(['two', 'one', 'two', 'three'].map((word) => text(word, 'x')));
  tick(false);
  change(text('four', 'x'));
  // Here the assistant set the mark together with the word 'four', so undo takes both back.
  expect([...'zyz'].map(go)).toEqual([text('three', ' '), text('four', 'x'), text('three', ' ')]);
});

it('does not let a mark take in what is typed after an undo behind it', () => {
  const { editor, handle } = renderEditor('a **b**');
  act(() => editor.commands.setTextSelection(4));
  // Position 4 is right behind the bold b, where typed text would take on the mark. Empty stored
  // marks keep ' d' plain, and the text typed after the undo must stay plain as well.
  act(() => editor.view.dispatch(editor.state.tr.setStoredMarks([]).insertText(' d')));
  press(editor, 'z');
  act(() => editor.view.dispatch(editor.state.tr.insertText('，e')));
  expect(handle.getMarkdown()).toBe('a **b**，e');
});

it('brings no link back under a title that has changed since', () => {
  const { editor, handle } = renderEditor('a [[Road]]\n\nb');
  // Removes the space and the link, so that the old title lives on only in the undo history when
  // the rename comes.
  act(() => editor.commands.deleteRange({ from: 2, to: 11 }));
  act(() => handle.renameLinks({ oldTitle: 'Road', newTitle: 'Street' }));
  press(editor, 'z');
  expect(handle.getMarkdown()).toBe('a [[Street]]\n\nb');
});

it('brings no link back under an old title when the note was edited and left since', () => {
  const open = (content: string) => {
    beginSteps(73, content);
    return renderEditor(content, { noteId: 73 });
  };
  const first = open('a [[Road]]\n\nb');
  act(() => first.editor.commands.deleteRange({ from: 2, to: 11 }));
  const text = first.handle.getMarkdown();
  first.unmount();
  announceLinkRename({ oldTitle: 'Road', newTitle: 'Street' });
  const second = open(text);
  typeAtEnd(second.editor, '!');
  second.unmount();
  const { editor, handle } = open(`${text}!`);
  // The first undo takes back the '!' of the second editor, and the second one the deletion made
  // in the first editor, now with the new title.
  for (const key of 'zz') press(editor, key);
  expect(handle.getMarkdown()).toBe('a [[Street]]\n\nb');
});

it.each([
  ['应用', 'remote', [['ab'], ['remote']]],
  ['忽略', 'ab', [['ab'], ['ab']]],
])('asks before it replaces what is being written: %s', async (answer, text, told) => {
  const { editor, onChange, show } = renderEditor('a');
  // Focus and a typed letter together make the text count as being written, so the remote one
  // waits for an answer.
  fireEvent.focus(editor.view.dom);
  typeAtEnd(editor, 'b');
  pass(120);
  show({ content: 'remote' });
  pass(1000);
  expect(editor.getText()).toBe('ab');
  fireEvent.click(screen.getByRole('button', { name: answer }));
  await act(() => vi.advanceTimersByTimeAsync(1000));
  // The host is told after either answer. On '忽略' it hears 'ab' a second time, since the content
  // it passed last was 'remote'.
  expect([editor.getText(), onChange.mock.calls, banner()]).toEqual([text, told, null]);
});

it.each([
  ['one and more\n\ntwo', 'one and more\n\ntw|o'],
  ['one\n\ntwo\n\nthree', 'one\n\ntw|o\n\nthree'],
  ['two', 'tw|o'],
  ['one and more\n\ntwo\n\nthree', 'one and more\n\ntw|o\n\nthree'],
])('keeps the caret at its word when the text becomes %j', (content, marked) => {
  const { editor, handle, show } = renderEditor('one\n\ntwo');
  // The second paragraph's text starts at 6, so 8 is between w and o. The '|' typed later shows
  // where the caret has gone.
  act(() => editor.commands.setTextSelection(8));
  show({ content });
  pass(1);
  act(() => editor.view.dispatch(editor.state.tr.insertText('|')));
  expect(handle.getMarkdown()).toBe(marked);
});

it.each([
  ['the caret', 8, 'one!\n\ntw|o'],
  ['a word', { from: 6, to: 9 }, 'one!\n\n|'],
])('leaves %s where the user has clicked who comes from another window of the note', (_, clicked, marked) => {
  // Both editors share the steps of one note, which is why the undos at the end also take back the
  // '!' from the other window.
  const open = () => renderEditor('one\n\ntwo', { noteId: 75 });
  beginSteps(75, 'one\n\ntwo');
  const here = open();
  const there = open();
  act(() => there.editor.chain().setTextSelection(4).insertContent('!').run());
  // Set before the new content arrives, so the selection has to move along with the inserted '!'.
  // The range from 6 to 9 covers 'two', which the '|' then replaces.
  act(() => here.editor.commands.setTextSelection(clicked));
  there.unmount();
  here.show({ content: 'one!\n\ntwo' });
  pass(1);
  act(() => here.editor.view.dispatch(here.editor.state.tr.insertText('|')));
  expect(here.handle.getMarkdown()).toBe(marked);
  for (const key of 'zz') press(here.editor, key);
  expect(here.handle.getMarkdown()).toBe('one\n\ntwo');
});

it('takes in what the user has just written in another window', () => {
  const { editor, show } = renderEditor('a');
  typeAtEnd(editor, 'b');
  pass(120);
  // The blur of the window comes before the focus: the user has just come back, so the newer text
  // goes in without a question.
  fireEvent.blur(window);
  fireEvent.focus(editor.view.dom);
  show({ content: 'ab and more' });
  pass(1);
  expect([editor.getText(), banner()]).toEqual(['ab and more', null]);
});

it('does not hold a text back for letters that were taken out again', () => {
  const { editor, show } = renderEditor('a');
  fireEvent.focus(editor.view.dom);
  typeAtEnd(editor, 'b');
  // The text is 'a' again, as the host knows it, so there is nothing to protect although the
  // editor has the focus.
  act(() => editor.commands.deleteRange({ from: 2, to: 3 }));
  pass(120);
  show({ content: 'remote' });
  pass(1);
  expect([editor.getText(), banner()]).toEqual(['remote', null]);
});

it('can bring back what was undone before others have written in the note', () => {
  const { editor, show } = renderEditor('a', { noteId: 74 });
  fireEvent.focus(editor.view.dom);
  typeAtEnd(editor, 'b');
  press(editor, 'z');
  pass(120);
  show({ content: 'a\n\nremote' });
  pass(1);
  press(editor, 'y');
  // Redo brings back the text of the undone step as it was, so the remote paragraph isn't part of
  // it.
  expect(editor.getText()).toBe('ab');
});

it('renames the links in an edited text and changes nothing else, which undo leaves alone', () => {
  // The title stands in a link with section and alias, an embed, a list and an HTML block. The
  // link in the code span and the longer title 'Road B' must stay as they are.
  const text = (title: string) =>
    `__a__ [[${title}#x|y]] ![[${title}]] \`[[Road]]\`\n\n* [[${title}]] [[Road B]]\n\n<div>[[${title}]]</div>\n\nend`;
  const { editor, handle } = renderEditor(text('Road'));
  typeAtEnd(editor, '!');
  act(() => handle.renameLinks({ oldTitle: 'Road', newTitle: 'Long Street' }));
  expect(handle.getMarkdown()).toBe(`${text('Long Street')}!`);
  press(editor, 'z');
  expect(handle.getMarkdown()).toBe(text('Long Street'));
});

it('stores no text that holds the source of a function by mistake', () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => undefined);
  const alert = vi.spyOn(window, 'alert').mockImplementationOnce(() => undefined);
  const { editor, onChange } = renderEditor('a');
  // The text of a built-in function stands in for a value that was put into an attribute by
  // mistake. The host isn't told, and the user gets an alert instead.
  act(() => editor.commands.insertContent({ type: 'image', attrs: { src: 'a.png', alt: String(Math.max) } }));
  pass(1000);
  expect(onChange).not.toHaveBeenCalled();
  expect(alert).toHaveBeenCalledWith(expect.stringContaining('已阻止写入'));
});

// The level that a heading already has turns it back into a paragraph, as 0 does for any level
// here, and a code block ignores the key.
it.each([
  ['a', '2', '## a'],
  ['# a', '1', 'a'],
  ['### a', '0', 'a'],
  ['```\na\n```', '3', '```\na\n```'],
])('makes of %j by Ctrl+%s', (before, key, after) => {
  const { editor, handle } = renderEditor(before);
  press(editor, key);
  expect(handle.getMarkdown()).toBe(after);
});

it('tells of a click on a wiki link, and of the block mode until it ends', () => {
  const on = { onWikiLinkClick: vi.fn(), onBlockSelectModeChange: vi.fn() };
  const { handle, show } = renderEditor('[[Plan#Goals]]', on);
  fireEvent.click(screen.getByText(/Plan/));
  expect(on.onWikiLinkClick).toHaveBeenCalledWith('Plan#Goals');
  act(() => handle.toggleBlockSelect());
  // Showing another note ends the block mode, and the host hears `false` without a second toggle.
  show({ noteId: 2 });
  expect(on.onBlockSelectModeChange.mock.calls).toEqual([[true], [false]]);
});

it('flashes the heading that a link has led to', () => {
  const { onChange } = renderEditor('text\n\n## Goals');
  fireEvent(screen.getByRole('heading'), new Event(SECTION_FLASH.event, { bubbles: true, cancelable: true }));
  expect(screen.getByRole('heading').className).toBe(SECTION_FLASH.className);
  // The class goes away by timer, and since the flash is no edit, onChange stays silent.
  pass(SECTION_FLASH.ms);
  expect(screen.getByRole('heading').className).toBe('');
  expect(onChange).not.toHaveBeenCalled();
});
