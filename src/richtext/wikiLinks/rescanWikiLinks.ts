import type { Editor, Range } from '@tiptap/core';
import { Mark, type MarkType, type Node } from '@tiptap/pm/model';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { changedRange, nodesAround } from '../extensions/changedRange';
import { findWikiLinks } from '../schema/findWikiLinks';

/** Rescans what has changed, once after each burst of updates. */
export function rescanPlugin(editor: Editor, type: MarkType): Plugin {
  let scanned: Node | undefined;
  let isPending = false;
  const rescan = () => {
    isPending = false;
    // Drawing the line anew would break off the word of an input method.
    if (editor.isDestroyed || editor.view.composing) return;
    const { doc } = editor.state;
    const range = scanned ? changedRange(scanned, doc) : { from: 0, to: doc.content.size };
    scanned = doc;
    if (range) rescanWikiLinks(editor, type, range);
  };
  const request = () => {
    if (!isPending) queueMicrotask(rescan);
    isPending = true;
  };
  return new Plugin({
    props: { handleDOMEvents: { compositionend: () => void setTimeout(request) } },
    view: () => {
      request();
      return { update: ({ state }) => state.doc !== scanned && request() };
    },
  });
}

/** Makes the marks agree with the text: also a link whose name was edited, or that lost a bracket. No edit, and no step to undo. */
export function rescanWikiLinks(editor: Editor | null | undefined, type: MarkType, range?: Range): void {
  if (!editor || editor.isDestroyed) return;
  const { doc, tr, storedMarks } = editor.state;
  nodesAround(doc, range ?? { from: 0, to: doc.content.size }, (node, position) => {
    if (node.isTextblock && !node.type.spec.code) markBlock(tr, type, node, position + 1);
    return !node.isTextblock;
  });
  if (!tr.docChanged) return;
  tr.setStoredMarks(storedMarks).setMeta('addToHistory', false).setMeta('preventAutolink', true);
  editor.view.dispatch(tr.setMeta('wikiLinkRescan', true));
}

interface MarkedRange extends Range {
  readonly mark: Mark;
}

function markBlock(tr: Transaction, type: MarkType, block: Node, start: number): void {
  const wanted = listRuns(type, block, start).flatMap(({ from, text }) =>
    findWikiLinks(text).map(({ index, text: link, attributes }) => ({
      from: from + index,
      to: from + index + link.length,
      mark: type.create(attributes),
    })),
  );
  const present: MarkedRange[] = [];
  block.forEach(({ marks, nodeSize }, offset) => {
    const mark = type.isInSet(marks);
    if (mark) present.push({ from: start + offset, to: start + offset + nodeSize, mark });
  });
  const isAmong = (others: readonly MarkedRange[], { from, to, mark }: MarkedRange) =>
    others.some((other) => other.from === from && other.to === to && other.mark.eq(mark));
  for (const old of present) if (!isAmong(wanted, old)) tr.removeMark(old.from, old.to, type);
  for (const link of wanted) if (!isAmong(present, link)) tr.addMark(link.from, link.to, link.mark);
}

interface Run {
  readonly from: number;
  readonly marks: readonly Mark[];
  text: string;
}

/** The stretches of text that look alike, apart from the link's own mark. Code and escaped brackets are left out. */
function listRuns(type: MarkType, block: Node, start: number): Run[] {
  const runs: Run[] = [];
  block.forEach(({ text, marks: all }, offset) => {
    if (!text || all.some((mark) => mark.type.spec.code || mark.type.name === 'literal')) return;
    const from = start + offset;
    const marks = type.removeFromSet(all);
    const last = runs.at(-1);
    if (last && last.from + last.text.length === from && Mark.sameSet(last.marks, marks)) last.text += text;
    else runs.push({ from, marks, text });
  });
  return runs;
}
