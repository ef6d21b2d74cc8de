/*
 * Copies the lines S1 and S2 out of small notes, pastes them twice in a row at places in other
 * notes, and compares the lines that result with those expected. Here copy makes the clipboard
 * flavours in an editor of its own, paste dispatches them as an event, and listLines flattens a
 * document into lines with their kinds. The state from before the first paste is put back for each
 * copy, so the cases don't build upon one another.
 */
import { act } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';

/** From S1 up to the line of E. */
const COPIED = {
  'two paragraphs': 'S1\n\nS2\n\nE',
  'two lines of a paragraph': 'S1\nS2\nE',
  'two bullets': '- S1\n- S2\n- E',
  'a bullet with one below it': '- S1\n  - S2\n- E',
  'a bullet below another one, and the next': '- P\n  - S1\n- S2\n- E',
  'a task below another one': '- [ ] P\n  - [x] S1\n  - [ ] S2\n- [ ] E',
  'two tasks': '- [x] S1\n- [ ] S2\n- [ ] E',
  'a chapter': '## S1\n\nS2\n\nE',
  'a callout': '> [!tip] S1\n>\n> S2\n\nE',
  code: '```js\nS1\nS2\n```\n\nE',
};

/** At ^, or in the place of what stands in brackets. `at` is the word in front of them. */
const PLACES = [
  { text: 'T1\n\n^T2\n\nT3', at: 'T1' },
  { text: 'T1\n\nT2^\n\nT3', at: 'T2' },
  { text: 'T1\n\n^\n\nT3', at: 'T1' },
  { text: 'T1\n^T2\nT3', at: 'T1' },
  { text: '- T1\n- ^T2\n- T3', at: 'T1' },
  { text: '- T1\n- T2^\n- T3', at: 'T2' },
  { text: '- T1\n- ^\n- T3', at: 'T1' },
  { text: '- T1\n- T2\n- ^\n\nT3', at: 'T2' },
  { text: '- [ ] T1\n- [x] T2^\n- [x] T3', at: 'T2' },
  { text: '- [x] T1\n- [ ] ^\n- [x] T3', at: 'T1' },
  { text: 'T1\n\n> [!tip] ^\n\nT3', at: 'T1' },
  { text: 'T1\n\n# T2^\n\nT3', at: 'T2' },
  { text: 'T1\n\n[T2\n\n]T3', at: 'T1' },
  { text: '- T1\n- [T2\n- ]T3', at: 'T1' },
  { text: '- [x] T1\n- [ ] [T2\n- [x] ]T3', at: 'T1' },
];

/**
 * The first two ways offer text and HTML as the editor serializes them, with a selection that
 * reaches the start of E or stops right after S2. The last one offers only text, marked as
 * Markdown from a code editor.
 */
type Way = 'with the line below' | 'up to their end' | 'as Markdown';

/** Once and twice: each stands on a line of its own, and those that were there stay what they were. */
it.each<Way>(['with the line below', 'up to their end', 'as Markdown'])(
  'puts lines between others, copied %s',
  (way) => {
    // Gathered rather than thrown, so that one run shows which combinations go wrong.
    const faults: string[] = [];
    // Without their last break, the words of a paragraph go on in another one.
    const isOther = (name: string) =>
      way === 'with the line below'
        ? false
        : /paragraph/.test(name) || (way === 'as Markdown' && /below another/.test(name));
    const copies = Object.entries(COPIED).flatMap(([name, text]) =>
      isOther(name) ? [] : [{ name, ...copy(text, way) }],
    );
    for (const { text, at } of PLACES) {
      const { editor, unmount } = renderEditor(text);
      const from = takeOut(editor, text.includes('^') ? '^' : '[');
      // Looked up after the opening sign is gone, so it counts in the shortened document. Deleting
      // it can't shift from, which lies in front of it.
      const to = text.includes('^') ? from : takeOut(editor, ']');
      editor.commands.setTextSelection({ from, to });
      const fresh = editor.state;
      // A range has T2 selected, which the paste replaces, so it isn't expected afterwards.
      const before = listLines(fresh.doc).filter(({ words }) => words && (from === to || words !== 'T2'));
      for (const { name, lines, flavours } of copies) {
        act(() => editor.view.updateState(fresh));
        // The second round pastes at the caret that the first one left.
        for (const times of [1, 2]) {
          act(() => paste(editor, flavours));
          editor.state.doc.check();
          const after = listLines(editor.state.doc);
          const pasted = Array.from({ length: times }, () => lines).flat();
          const place = before.findIndex(({ words }) => words === at) + 1;
          // With T1, T2, T3 and the caret at T2, the second round wants T1 T2 S1 S2 S1 S2 T3.
          const wanted = [...before.slice(0, place), ...pasted, ...before.slice(place)];
          // Pasted lines may take on the kind of their new place, but the old ones must keep
          // theirs.
          const isSame = ({ words, kind }: Line, index: number) =>
            words === wanted[index]?.words && (words.startsWith('S') || kind === wanted[index].kind);
          const found = after.filter(({ words }) => words);
          // In both copies of tasks S1 is ticked and S2 isn't, so their kinds must end with true
          // and false.
          const keepsTicks = found.every(
            ({ words, kind }) =>
              !/task/.test(name) || !words.startsWith('S') || kind.endsWith(`${words === 'S1'}`),
          );
          // The lengths count too: going through the found lines alone wouldn't show that a last
          // one is missing.
          if (found.length !== wanted.length || !found.every(isSame) || !keepsTicks)
            faults.push(
              `${name}, ${times}, ${text}: ${found.map(({ words, kind }) => `${words} ${kind}`).join(' | ')}`,
            );
        }
      }
      unmount();
    }
    expect(faults).toEqual([]);
  },
);

function paste({ view }: Editor, flavours: ReadonlyMap<string, string>): void {
  // Stands in for a DataTransfer, where a flavour that isn't there reads as an empty string.
  // Without items or files, only the text flavours matter.
  const clipboardData = { getData: (type: string) => flavours.get(type) ?? '', items: [], files: [] };
  const event = new Event('paste', { bubbles: true, cancelable: true });
  view.dom.dispatchEvent(Object.assign(event, { clipboardData }));
}

function copy(text: string, way: Way) {
  const { editor, unmount } = renderEditor(text);
  const end = way === 'up to their end' ? find(editor, 'S2') + 2 : find(editor, 'E');
  editor.commands.setTextSelection({ from: find(editor, 'S1'), to: end });
  const lines = listLines(editor.state.doc).filter(({ words }) => words.startsWith('S'));
  const { dom, text: words } = editor.view.serializeForClipboard(editor.state.selection.content());
  unmount();
  // Markdown is taken from the source, without the line of E and the blank one above it.
  const flavours =
    way === 'as Markdown'
      ? { 'text/plain': text.replace(/\n.*E$/, '').trimEnd(), 'vscode-editor-data': '{"mode":"markdown"}' }
      : { 'text/plain': words, 'text/html': dom.innerHTML };
  return { lines, flavours: new Map(Object.entries(flavours)) };
}

/**
 * Finds the first match within a single text node, as a document position, or -1. Words split over
 * several nodes aren't found.
 */
function find({ state }: Editor, words: string): number {
  let found = -1;
  state.doc.descendants(({ text = '' }, position) => {
    if (found < 0 && text.includes(words)) found = position + text.indexOf(words);
  });
  return found;
}

function takeOut(editor: Editor, sign: string): number {
  const at = find(editor, sign);
  editor.commands.deleteRange({ from: at, to: at + 1 });
  return at;
}

interface Line {
  readonly words: string;
  readonly kind: string;
}

/**
 * The words of a ticked task get the kind "paragraph taskList taskItem true"; the document itself
 * is left out.
 */
function listLines(node: Node, around: readonly Node[] = []): readonly Line[] {
  if (!node.isTextblock) return node.children.flatMap((one) => listLines(one, [...around, node]));
  // Only the first block of an item bears its tick, so a paragraph further down in a task has
  // none.
  const item = around.at(-1)?.firstChild === node ? around.at(-1) : undefined;
  const kind = [node.type.name, ...around.slice(1).map(({ type }) => type.name), item?.attrs.checked ?? ''];
  // A leaf such as a hard break counts as a line end, and the tag of a callout is dropped so that
  // its title begins with its own words.
  const words = node.textBetween(0, node.content.size, '', () => '\n').replace(/^\[!tip\] ?/, '');
  return words.split('\n').map((line) => ({ words: line, kind: kind.join(' ').trim() }));
}
