import type { Node } from '@tiptap/pm/model';
import type { OutlineBlock } from '../reading/outline';
import type { Source, SourceBlock } from '../reading/readSource';
import { isList, isOneMixedList, readListSign } from '../writing/listRules';

/** The text of one top-level block that is about to be stored. */
export interface Piece {
  /** Of its first node in the document. */
  readonly index: number;
  readonly first: Node;
  readonly last: Node;
  /** Where it comes from, if it keeps its bytes. */
  readonly block: SourceBlock | undefined;
  readonly text: string;
  /** Empty paragraphs above it. */
  readonly gap: number;
}

export interface Layout {
  readonly text: string;
  readonly pieces: readonly (Piece & { readonly from: number })[];
}

/** What stood between two blocks stays while they are untouched neighbours. Anywhere else a blank line parts them. */
export function layOut(pieces: readonly Piece[], endGap: number, { blocks, end }: Source): Layout {
  const blocksAbove = new Map(blocks.map((block, index) => [block, blocks[index - 1]]));
  let text = '';
  const placed = pieces.map((piece, index) => {
    const above = pieces[index - 1];
    const { block, gap } = piece;
    const isInPlace = block && (!above || above.block) && blocksAbove.get(block) === above?.block;
    const ownGap = block?.above.emptyParagraphs === gap ? block.above.text : '';
    if (isInPlace && ownGap) text += ownGap;
    else text += above && ownGap && block === blocks[0] ? `\n\n${ownGap}` : writeGap(above, piece);
    const from = text.length;
    text += piece.text;
    return { ...piece, from };
  });

  const last = pieces.at(-1);
  if (!last) return { text: '\n'.repeat(Math.max(0, endGap - 1)), pieces: placed };
  const keepsEnd = last.block && last.block === blocks.at(-1) && end.emptyParagraphs === endGap;
  return { text: text + (keepsEnd ? end.text : '\n'.repeat(endGap)), pieces: placed };
}

function writeGap(above: Piece | undefined, { first, text, gap }: Piece): string {
  if (!above) return '\n'.repeat(gap);
  const goesOn =
    gap === 0 && isOneMixedList(above.last, first) && readListSign(above.text) === readListSign(text);
  return '\n'.repeat(goesOn ? 1 : gap + 2);
}

/** The pieces to blame where the parser finds no block beginning with a piece. */
export function findMisread({ pieces }: Layout, blocks: readonly OutlineBlock[]): Piece[] {
  const kinds = new Map(blocks.map(({ from, kind }) => [from, kind]));
  const misread: Piece[] = [];
  let opener: Layout['pieces'][number] | undefined;
  for (const [index, piece] of pieces.entries()) {
    if (kinds.has(piece.from) || !opener) {
      opener = piece;
      continue;
    }
    const kind = kinds.get(opener.from) ?? '';
    if (kind === 'definition') continue;
    // A list or indented code draws in what looks like its own. All else swallows only when it was left open.
    if (!/list|code_block/.test(kind)) misread.push(opener);
    else if (!staysOwnList(pieces[index - 1], piece)) misread.push(piece);
  }
  return misread;
}

/** Reading parts a list again at an empty paragraph, and between tasks and other items. */
function staysOwnList(above: Piece | undefined, { first, text, gap }: Piece): boolean {
  return isList(first) && !/^\s/.test(text) && (gap > 0 || above?.last.type.name !== first.type.name);
}
