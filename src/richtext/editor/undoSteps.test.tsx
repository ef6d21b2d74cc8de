/*
 * Drives a whole editor through random selections and edits, and checks that undo and redo pass
 * through the places seen on the way. Each run derives its choices from its number, so a failing
 * run can be repeated. The places are noted after each act, then compared with those that undo
 * shows. The editor is closed and opened again before redo and before the last undo, so the steps
 * have to outlast it.
 */
import { act, fireEvent } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { closeHistory, redoDepth, undoDepth } from '@tiptap/pm/history';
import { type EditorState, NodeSelection, TextSelection } from '@tiptap/pm/state';
import { expect, it } from 'vitest';
import { beginSteps } from '../../markdown/history/textHistories';
import { fingerprint } from '../bridge/keeping/fingerprint';
import { typeInto } from '../schema/testTyping';
import { renderEditor } from './renderEditor';

const RUNS = 30;
const FIRST = 1;
const ACTS = 12;

/**
 * The HTML table is uneven on purpose of the test: its rows span two, three and one columns, and
 * the last cell claims nine rows.
 */
const NOTE = `# 周记

第一段 **重点** 和 [[路]]，$x^2$


> 买菜洗衣
>
> > 里面

> [!tip] 提示

- 一
  - 二

1. 甲
2. 乙

- [ ] 做饭
- [x] 扫地

\`\`\`js
let a = 1;

\`\`\`

| 项 | 数 |
| --- | --- |
| 米 |  |

<table><tr><td colspan="2">费用</td></tr><tr><td>1</td><td>2</td><td>3</td></tr><tr><td rowspan="9">4</td></tr></table>

![图](images/a.png)

$$
y
$$

---



最后`;

type Choose = <Item>(items: readonly Item[]) => Item;

/**
 * The same start gives the same choices. The seed stays below 2 ** 31, so the index stays below
 * the length. Run 1 starts at 7919: the first draw makes it 626273788, about 0.29 of the range,
 * which picks index 2 of seven kinds, a caret.
 */
function chooser(start: number): Choose {
  let seed = start;
  return (items) => {
    seed = (seed * 1_103_515_245 + 12_345) % 2 ** 31;
    return items[Math.floor((seed / 2 ** 31) * items.length)] as (typeof items)[number];
  };
}

const PASTED = [
  '<p>通知</p><p></p><p>明天</p><p></p>',
  '<h2>题</h2><ul><li>一</li><li><p>二</p></li></ul>',
  '<table><tr><td colspan="2">费用</td></tr><tr><td>1</td><td>2</td><td>3</td></tr></table>',
  '<blockquote><p></p></blockquote><pre>x = 1</pre>',
];

function paste({ view }: Editor, html: string): void {
  const getData = (type: string) => (type === 'text/html' ? html : type === 'text/plain' ? '字' : '');
  const clipboardData = { getData, items: [], files: [] };
  // A plain Event accepts an assigned clipboardData; on a ClipboardEvent that property is
  // read-only.
  view.dom.dispatchEvent(
    Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData }),
  );
}

/** Somewhere in the text, a few letters or blocks, one block, or everything. */
function select({ state, view, commands }: Editor, choose: Choose): void {
  const { doc, tr } = state;
  const anywhere = () => doc.resolve(choose(Array.from({ length: doc.content.size }, (_, index) => index)));
  // Repeated entries weigh the choice: a caret comes up four times in seven.
  const kind = choose(['caret', 'caret', 'caret', 'caret', 'range', 'node', 'all']);
  if (kind === 'all') {
    commands.selectAll();
    return;
  }
  const $from = anywhere();
  if (kind === 'node' && $from.nodeAfter && NodeSelection.isSelectable($from.nodeAfter)) {
    // Where no selectable node follows, 'node' ends up as a caret below. The position can lie
    // between blocks, and TextSelection.between then looks for text nearby.
    view.dispatch(tr.setSelection(new NodeSelection($from)));
  } else view.dispatch(tr.setSelection(TextSelection.between($from, kind === 'range' ? anywhere() : $from)));
}

const key =
  (name: string, options = {}) =>
  (editor: Editor) =>
    void fireEvent.keyDown(editor.view.dom, { key: name, ...options });
const typed = (text: string) => (editor: Editor) => typeInto(editor, text);

/**
 * An entry listed twice is drawn twice as often. A command that doesn't apply where the selection
 * is may change nothing, and then no place is noted.
 */
const DOINGS: readonly ((editor: Editor, choose: Choose) => unknown)[] = [
  ...['字', '两个字，', '\n', '\n\n', '> ', '- ', '1. ', '# ', '**重**点', '[[路]]', '``` ', '[ ] '].map(
    typed,
  ),
  ...['Backspace', 'Delete', 'Tab'].map((name) => key(name)),
  ...['Backspace', 'Delete', 'Enter'].map((name) => key(name)),
  key('Tab', { shiftKey: true }),
  (editor) => editor.commands.deleteSelection(),
  (editor, choose) => paste(editor, choose(PASTED)),
  (editor, choose) => paste(editor, choose(PASTED)),
  ({ commands }) => commands.toggleBlockquote(),
  ({ commands }) => commands.toggleTaskList(),
  ({ commands }) => commands.toggleBulletList(),
  ({ commands }) => commands.toggleHeading({ level: 2 }),
  ({ commands }) => commands.toggleCodeBlock(),
  ({ commands }) => commands.insertTable({ rows: 2, cols: 2, withHeaderRow: true }),
  ({ commands }) => commands.addColumnAfter(),
  ({ commands }) => commands.deleteColumn(),
  ({ commands }) => commands.deleteRow(),
  ({ commands }) => commands.mergeOrSplit(),
  ({ commands }) => commands.toggleBold(),
  ({ commands }) => commands.clearNodes(),
];

const show = ({ state }: Editor) => state.doc.children.map(fingerprint).join('\n');

function goAll(editor: Editor, name: string, stepsLeft: (state: EditorState) => number): string[] {
  const places = [show(editor)];
  // The depth is read once, so the loop ends even if a key does nothing. Three steps give three
  // presses and at most four places.
  for (let left = stepsLeft(editor.state); left > 0; left--) {
    act(() => void fireEvent.keyDown(editor.view.dom, { key: name, ctrlKey: true }));
    if (show(editor) !== places.at(-1)) places.push(show(editor));
  }
  return places;
}

it.each(Array.from({ length: RUNS }, (_, index) => FIRST + index))(
  'leads back and forth through all that stood there, also after a look at another note: %i',
  (run) => {
    const noteId = 1000 + run;
    const choose = chooser(run * 7919);
    const open = (text: string) => {
      beginSteps(noteId, text);
      return renderEditor(text, { noteId });
    };
    let opened = open(NOTE);
    // The text is read while the editor still stands. Afterwards `opened` is another editor, so it
    // has to be read anew from there.
    const lookElsewhere = () => {
      const text = opened.handle.getMarkdown();
      opened.unmount();
      opened = open(text);
    };

    const places = [show(opened.editor)];
    for (let count = 0; count < ACTS; count++) {
      const { editor } = opened;
      act(() => {
        select(editor, choose);
        // Ends the current undo group. Otherwise quick edits side by side would merge into one
        // step, and the place between them would be missing.
        editor.view.dispatch(closeHistory(editor.state.tr));
        choose(DOINGS)(editor, choose);
      });
      if (show(editor) !== places.at(-1)) places.push(show(editor));
    }
    const back = goAll(opened.editor, 'z', undoDepth).reverse();
    // Undo may show more places than were noted, but has to show those in order. With A, B, C
    // noted, A, X, B, C leaves nothing, while A, C leaves B and C.
    const lost = back.reduce((sought, place) => sought.slice(Number(place === sought[0])), places);
    expect(lost).toEqual([]);
    lookElsewhere();
    // Undo ended at the oldest place, so redo lists them in the order of `back` without being
    // reversed.
    expect(goAll(opened.editor, 'y', redoDepth)).toEqual(back);
    lookElsewhere();
    expect(goAll(opened.editor, 'z', undoDepth).reverse()).toEqual(back);
  },
);
