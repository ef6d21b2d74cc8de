/*
 * Lays a document out as text and reads the outline of that text back, to see whether each block
 * still begins where it was put. Where one doesn't, the block to blame loses its old bytes or, if
 * it had none, has its leading blanks rewritten, and the layout is made again. Once a round
 * changes nothing, the link labels found in the text are compared with those it was written for.
 * The written forms outlast a call, so later calls can reuse them.
 */
import type { Node } from '@tiptap/pm/model';
import { isEmptyParagraph } from '../isEmptyParagraph';
import { readOutline } from '../reading/outline';
import type { References } from '../reading/parser';
import { readBlock, type Source, type SourceBlock } from '../reading/readSource';
import { keepIndent } from '../writing/escapes';
import { chooseListSign, isList, readListSign } from '../writing/listRules';
import { isSameBlock } from './fingerprint';
import { findMisread, type Layout, layOut, type Piece } from './pieces';
import { UntouchedBlocks } from './UntouchedBlocks';
import { WrittenForms } from './WrittenForms';

/** Writes documents that came from one text: its untouched blocks as they stood, the others in their written form. */
export class DocumentWriter {
  private readonly untouched: UntouchedBlocks;
  private readonly forms = new WrittenForms();

  constructor(private readonly source: Source) {
    this.untouched = new UntouchedBlocks(source.blocks);
  }

  write(nodes: readonly Node[]): string {
    // A copy, because the rounds below take blocks out of it.
    const kept = new Map(this.untouched.find(nodes));
    const atMargin = new Set<number>();
    let { references } = this.source;
    let hasOwnReferences = false;

    // A block may read otherwise in its new company. Each round mends what it finds, and nothing is mended twice.
    for (;;) {
      const layout = this.layOut(nodes, kept, atMargin, references);
      const outline = readOutline(layout.text);
      // Blocks only ever leave kept and indexes only ever join atMargin, so the two sizes tell
      // whether a round changed anything, and the rounds must come to an end.
      const settled = [kept.size, atMargin.size].join();
      for (const { index, block } of findMisread(layout, outline.blocks)) {
        if (block) kept.delete(index);
        else atMargin.add(index);
      }
      if (settled !== [kept.size, atMargin.size].join()) continue;
      if (hasOwnReferences || JSON.stringify(outline.references) === JSON.stringify(references))
        return layout.text;
      // The labels are taken over once at most. The next settled round returns its text whatever
      // labels it finds, so they can't keep the loop going.
      references = outline.references;
      hasOwnReferences = true;
      // With a new definition of "a" elsewhere, a kept "[a]" that was plain text would become a
      // link, so such blocks are written anew.
      for (const [index, block] of kept) if (!readsTheSame(block, references)) kept.delete(index);
    }
  }

  private layOut(
    nodes: readonly Node[],
    kept: ReadonlyMap<number, SourceBlock>,
    atMargin: ReadonlySet<number>,
    references: References,
  ): Layout {
    const pieces: Piece[] = [];
    const writeForm = this.forms.within(references);
    let gap = 0;
    let index = 0;
    for (let node = nodes[0]; node; node = nodes[index]) {
      const block = kept.get(index);
      let text = block?.text ?? '';
      if (!block && !isEmptyParagraph(node)) {
        // Only a list directly above or below matters. Below, the sign is known just for a kept
        // block; a list that is yet to be written looks up at this one when its turn comes.
        text = writeForm(node, chooseSign(node, gap === 0 ? pieces.at(-1) : undefined, kept.get(index + 1)));
        if (atMargin.has(index)) text = text.replace(/^ +/, keepIndent);
      }
      if (text) pieces.push({ index, first: node, last: block?.nodes.at(-1) ?? node, block, text, gap });
      // Empty paragraphs, and nodes that come out as no text, make no piece. They are counted for
      // the next one.
      gap = text ? 0 : gap + 1;
      // A kept block may stand for several nodes: one of three nodes at index 4 goes on at 7.
      index += block?.nodes.length ?? 1;
    }
    return layOut(pieces, gap, this.source);
  }
}

function chooseSign(node: Node, above: Piece | undefined, below: SourceBlock | undefined): string {
  if (!isList(node)) return '';
  const isAlike = (other: Node | undefined) => other?.type.name === node.type.name;
  return chooseListSign(node, [
    above && isAlike(above.last) ? readListSign(above.text) : undefined,
    below && isAlike(below.nodes[0]) ? readListSign(below.text) : undefined,
  ]);
}

/** A link by label ends with its definition, and plain brackets become one with a new definition. */
function readsTheSame(block: SourceBlock, references: References): boolean {
  const schema = block.nodes[0]?.type.schema;
  // No label can do without a closing bracket, so most of the costly reading is spared.
  if (!schema || !block.text.includes(']')) return true;
  const nodes = readBlock(schema, block, references);
  return (
    nodes.length === block.nodes.length && nodes.every((node, index) => isSameBlock(node, block.nodes[index]))
  );
}
