import { type Editor, Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import { type EditorState, Plugin, type Selection } from '@tiptap/pm/state';
import { TabAfterEscape } from '../../utils/dom/TabAfterEscape';
import { leaveLineBelow } from '../blocks/leaveLineBelow';
import { partLevels } from '../blocks/partLevels';
import { hiddenLength } from './calloutDecoration';

const STEP = '  ';
/** A stored text comes with no-break spaces at the edges of its lines, and pasted code with tabs. */
const STEP_BACK = /^(?:\t|[ \u00a0]{1,2})/;

/** The key takes the focus out of the text only right after Escape. */
export const editorTabIndent = Extension.create({
  name: 'editorTabIndent',
  priority: 1100,
  addProseMirrorPlugins: () => [leaveAfterEscape()],
  addKeyboardShortcuts: () => ({
    Tab: ({ editor }) => {
      if (editor.isActive('table')) return false;
      const item = findItemType(editor.state.selection);
      const isTyping = !item && editor.state.selection.empty;
      if (isTyping) editor.view.dispatch(editor.state.tr.insertText(STEP).scrollIntoView());
      else if (!(item && moveItems(editor, 'sinkListItem'))) moveLines(editor, 'in');
      return true;
    },
    'Shift-Tab': ({ editor }) => {
      if (editor.isActive('table')) return false;
      const item = findItemType(editor.state.selection);
      if (!(item && moveItems(editor, 'liftListItem'))) moveLines(editor, 'out');
      return true;
    },
  }),
});

function leaveAfterEscape(): Plugin {
  const { takes, forget } = new TabAfterEscape();
  return new Plugin({
    props: {
      handleDOMEvents: {
        // Kept from every other handler, so that the browser moves the focus. On its way it stops at what can be
        // pressed or scrolled within the text, and goes on from there.
        keydown: (view, event) => takes(event) || (event.key === 'Tab' && event.target !== view.dom),
        mousedown: forget,
        blur: forget,
      },
    },
  });
}

/** Level by level, and what is selected stays selected. */
function moveItems(editor: Editor, move: 'sinkListItem' | 'liftListItem'): boolean {
  const { selection, tr: meant } = editor.state;
  leaveLineBelow(meant);
  const parts = partLevels(meant.selection);
  // The first item of a list can't go below another one, and those behind it would come to its level.
  const staysFirst = parts.length > 1 && parts.at(-1)?.$from.index(-2) === 0;
  if (staysFirst && move === 'sinkListItem') return false;
  let chain = editor.chain();
  for (const part of parts) {
    const item = findItemType(part);
    if (item) chain = chain.setTextSelection(part)[move](item);
  }
  let isMoved = false;
  chain
    .command(({ tr }) => {
      isMoved = tr.docChanged;
      tr.setSelection(selection.map(tr.doc, tr.mapping));
      return true;
    })
    .run();
  return isMoved;
}

/** What is selected stays, and stays selected. */
function moveLines({ state, view }: Editor, way: 'in' | 'out'): void {
  const tr = closeHistory(state.tr);
  // From the last, so that the positions of the others hold.
  for (const { start, text } of findLines(state).reverse()) {
    if (way === 'in') tr.insertText(STEP, start);
    else tr.delete(start, start + (STEP_BACK.exec(text)?.[0].length ?? 0));
  }
  if (tr.docChanged) view.dispatch(tr.scrollIntoView());
}

/** Those that the selection touches and that hold something. The items of lists and the cells of tables move in their own ways. */
function findLines({ doc, selection }: EditorState) {
  const { $from, from, to, empty } = selection;
  const isCode = $from.parent.type.spec.code;
  const lines: { start: number; text: string }[] = [];
  doc.nodesBetween(from, to, (node, position) => {
    if (!node.isTextblock) return isCode || !/^(?:listItem|taskItem|table)$/.test(node.type.name);
    const hidden = hiddenLength(doc.resolve(position + 1));
    let start = position + 1 + hidden;
    for (const text of node.textBetween(hidden, node.content.size, '', leafText).split('\n')) {
      const isTouched = start + text.length >= from && (start < to || (empty && start === to));
      if (text && isTouched) lines.push({ start, text });
      start += text.length + 1;
    }
    return false;
  });
  return lines;
}

/** As long as the node, so that positions in the text are those in the document. */
function leafText({ type }: Node): string {
  return type.name === 'hardBreak' ? '\n' : '\ufffc';
}

/** The innermost: in a bullet below a task it is the bullet that moves, and in code its lines are. */
function findItemType({ $from }: Selection): string | undefined {
  if ($from.parent.type.spec.code) return undefined;
  for (let depth = $from.depth; depth > 0; depth--) {
    const { name } = $from.node(depth).type;
    if (name === 'taskItem' || name === 'listItem') return name;
  }
  return undefined;
}
