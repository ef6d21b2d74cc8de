import { Fragment, type Node, type NodeType } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { writeMarkdown } from '../bridge/writeMarkdown';
import { isList } from '../bridge/writing/listRules';
import { plainText } from '../schema/plainText';
import { writeOutSources } from '../schema/writeOutSources';
import { findSelectedBlocks, restOfList, type SelectedBlocks } from './selectedBlocks';

/** What is selected, unless it is one line or is code already. */
export function findSeveralBlocks(selection: Selection, code: NodeType): SelectedBlocks | undefined {
  const selected = findSelectedBlocks(selection);
  return selected?.blocks.some(({ type }) => type !== code) ? selected : undefined;
}

/** One block of code, in which lists, pictures and tables stand as their Markdown, so that nothing of them is lost. */
export function joinAsCode(
  tr: Transaction,
  code: NodeType,
  attributes?: Readonly<Record<string, unknown>>,
): void {
  partLists(tr);
  const before = findSelectedBlocks(tr.selection)?.blocks ?? [];
  writeOutSources(tr);
  const after = findSelectedBlocks(tr.selection);
  if (!after) return;
  const texts = after.blocks.map((block, index) =>
    block.isTextblock ? plainText(Fragment.from(block)) : writeMarkdown(Fragment.from(before[index])).trim(),
  );
  // Where lines share a paragraph, as those of pasted code do, a blank one has parted it from the next.
  const gap = before.some(hasSeveralLines) ? '\n\n' : '\n';
  const text = texts.reduce((all, next) => all + (next ? gap : '\n') + next);
  const { attrs } = after.blocks.find(({ type }) => type === code) ?? {};
  tr.replaceWith(
    after.from,
    after.to,
    code.create({ ...attrs, ...attributes }, text ? code.schema.text(text) : null),
  );
  tr.setSelection(TextSelection.create(tr.doc, after.from + 1, after.from + 1 + text.length));
}

function hasSeveralLines({ type, children }: Node): boolean {
  return type.name === 'paragraph' && children.some((child) => child.type.name === 'hardBreak');
}

/** The items that aren't selected stay in lists of their own. */
function partLists(tr: Transaction): void {
  const { $from, $to } = tr.selection;
  const depth = tr.doc.resolve(findSelectedBlocks(tr.selection)?.from ?? 0).depth + 1;
  // From the last, so that the other position holds.
  for (const [$end, index] of [
    [$to, $to.depth < depth ? 0 : $to.indexAfter(depth)],
    [$from, $from.depth < depth ? 0 : $from.index(depth)],
  ] as const) {
    const list = $end.node(depth);
    if (index === 0 || !isList(list) || index === list.childCount) continue;
    tr.split($end.posAtIndex(index, depth), 1, [{ type: list.type, attrs: restOfList(list, index) }]);
  }
}
