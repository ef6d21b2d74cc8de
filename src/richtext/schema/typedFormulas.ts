/*
 * Turns typed formula signs into a formula block through two input rules. One puts in a sample
 * formula after "$$ ", the other reads back from a closing sign to the line that opened it and has
 * the Markdown parser confirm the text. Both end in `putFormula`, which splits the paragraph
 * around the formula. A rule that returns null leaves the typing as it was.
 */
import { InputRule, type Range } from '@tiptap/core';
import { Fragment, type Node, type NodeType, type ResolvedPos } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { parseBlocks } from '../../markdown/parseBlocks';
import { hiddenLength } from '../extensions/calloutDecoration';
import { isBlockFormula } from '../paste/pasteParser';

const FIRST_FORMULA = 'E = mc^2';
const OPENING = /^\s*(?:\$\$|\\\[)/;
const OTHER_NODE = '\0';

/** The signs at the start of a line give a first formula to change. */
export function firstFormula(type: NodeType): InputRule {
  // The lookbehind keeps a callout marker out of the range: with "[!note] $$ " only the signs are
  // replaced, and the marker stays in the paragraph above.
  return new InputRule({
    find: /(?:^|(?<=^\[!\w+\][-+]? ))\$\$ $/,
    handler: ({ state: { tr }, range }) => (putFormula(tr, range, type, FIRST_FORMULA) ? undefined : null),
  });
}

/** A formula that is written as in Markdown, in a line or over several, becomes one with its last sign. */
export function writtenFormula(type: NodeType): InputRule {
  return new InputRule({
    find: /(?:\$\$|\\\])$/,
    handler: ({ state: { tr }, range, match: [signs] }) => {
      const $end = tr.doc.resolve(range.to);
      // The last sign isn't in the document yet. With "$$" matched and one "$" in the range,
      // `slice(1)` hands over the other.
      const written = readFormula($end, signs.slice(range.to - range.from));
      const { from, latex } = written ?? {};
      // An empty formula stays text, so "$$$$" can still be filled in.
      if (from === undefined || !latex) return null;
      return putFormula(tr, { from, to: range.to }, type, latex) ? undefined : null;
    },
  });
}

/** From the last line up to the one that begins it. */
function readFormula($end: ResolvedPos, typed: string) {
  // The closing sign must end its line: only a hard break or nothing may follow.
  if ($end.nodeAfter && $end.nodeAfter.type.name !== 'hardBreak') return undefined;
  let text = '';
  for (let index = $end.index(-1); index >= 0; index--) {
    const block = $end.node(-1).child(index);
    const $start = $end.doc.resolve($end.posAtIndex(index, -1) + 1);
    const hidden = hiddenLength($start);
    const isLast = index === $end.index(-1);
    const lines = readLines(block, hidden, isLast ? $end.parentOffset : block.content.size);
    // Lines are taken from the bottom up, and `pop` leaves in `above` those that stand before the
    // current one.
    for (let above = lines.split('\n'), line = above.pop(); line !== undefined; line = above.pop()) {
      const isFirst = text === '';
      text = isFirst ? line + typed : `${line}\n${text}`;
      if (block.type.name !== 'paragraph' || (!isFirst && line.trim() === '') || line.includes(OTHER_NODE))
        return undefined;
      if (!OPENING.test(text)) continue;
      const [formula, more] = parseBlocks(text);
      // A break counts one position, as "\n" counts one character. With "a" and "bc" above, the
      // joined "a\nbc\n" moves the start by 5.
      const from = $start.pos + hidden + [...above, ''].join('\n').length;
      if (formula && !more && isBlockFormula(formula)) return { from, latex: formula.content };
      // A last line that opens with the signs may be just the closing "$$", so the search goes on
      // upwards. Further up, an opening that gives no single formula ends it.
      if (!isFirst) return undefined;
    }
  }
  return undefined;
}

/**
 * Each leaf becomes one character, which keeps offsets in the text equal to positions in the
 * block.
 */
function readLines(block: Node, from: number, to: number): string {
  return block.textBetween(from, to, '', ({ type }) => (type.name === 'hardBreak' ? '\n' : OTHER_NODE));
}

/** The other lines of its paragraph stay, and the caret goes below it. */
function putFormula(tr: Transaction, { from, to }: Range, type: NodeType, latex: string): boolean {
  const [$from, $to] = [tr.doc.resolve(from), tr.doc.resolve(to)];
  const isBelowLine = $from.nodeBefore?.type.name === 'hardBreak';
  const isAboveLine = $to.nodeAfter?.type.name === 'hardBreak';
  // The break next to the formula is dropped on either side, since the split into blocks takes its
  // place.
  const above = $from.parent.cut(0, $from.parentOffset - (isBelowLine ? 1 : 0));
  const below = $to.parent.cut($to.parentOffset + (isAboveLine ? 1 : 0));
  const formula = [...(above.content.size > 0 ? [above] : []), type.create({ latex })];
  // With a line below, an empty copy of the paragraph goes in between to hold the caret. Otherwise
  // `below` holds it, even when empty.
  const blocks = Fragment.from([...formula, ...(isAboveLine ? [below.copy()] : []), below]);
  // Asked before the transaction is touched, so a parent that can't hold these blocks leaves
  // everything unchanged.
  if (!$from.node(-1).canReplace($from.index(-1), $to.index(-1) + 1, blocks)) return false;
  tr.replaceWith($from.before(), $to.after(), blocks);
  // Skips what stands above and the formula; the 1 more steps into the paragraph after it.
  tr.setSelection(TextSelection.create(tr.doc, $from.before() + Fragment.from(formula).size + 1));
  return true;
}
