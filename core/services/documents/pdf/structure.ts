import type { Part, TextPiece } from './textPiece';

/** Beside their text, many files tell what is a paragraph or a list, and in which order it is read. */
export interface StructureNode {
  readonly role?: string;
  readonly id?: string;
  readonly children?: readonly StructureNode[];
}

/** Text, or the beginning or the end of a part. */
type Drawn = TextPiece | { readonly type: string; readonly id?: string };

/** Anything else, as links, formulas and the marks of notes, stands within them. */
const BLOCK =
  /^(?:P|H\d?|Title|L|LI|TOCI?|Table|T[RHD]|Caption|BlockQuote|Document|Part|Art|Sect|Div|Aside)$/;

export function findParts(root: StructureNode): ReadonlyMap<string, Part> {
  const parts = new Map<string, Part>();
  let blocks = 0;
  const visit = (node: StructureNode, above: Omit<Part, 'order'>) => {
    const { role = '', id, children = [] } = node;
    if (id) parts.set(id, { ...above, order: parts.size });
    const block = BLOCK.test(role) ? ++blocks : above.block;
    const item = role === 'LI' ? block : above.item;
    const isLabel = above.isLabel || role === 'Lbl';
    for (const child of children) visit(child, { block, item, isLabel });
  };
  visit(root, { block: 0, item: 0, isLabel: false });
  return parts;
}

/** Gives each piece its part. What is half transparent counts its parts anew, and has none of these. */
export function withParts(drawn: readonly Drawn[], parts: ReadonlyMap<string, Part>): TextPiece[] {
  const pieces: TextPiece[] = [];
  const open: (Part | undefined)[] = [];
  const known = new Map(parts);
  for (const one of drawn) {
    if ('str' in one) pieces.push({ ...one, part: open.at(-1) });
    else if (one.type === 'endMarkedContent') open.pop();
    else {
      open.push(one.id ? known.get(one.id) : open.at(-1));
      known.delete(one.id ?? '');
    }
  }
  return withDots(pieces, [...parts.values()]);
}

/** A browser draws the dots of lists as circles, which leaves labels without text. */
function withDots(pieces: readonly TextPiece[], parts: readonly Part[]): TextPiece[] {
  const written = new Set(pieces.flatMap(({ str, part }) => (part && str.trim() ? part : [])));
  const dotted = new Set<Part | undefined>();
  for (const label of parts.filter((part) => part.isLabel && part.item && !written.has(part))) {
    const isOfItem = ({ item, order }: Part) => item === label.item && order > label.order;
    const words = parts.find((part) => isOfItem(part) && written.has(part));
    if (words && !words.isLabel) dotted.add(words);
  }
  return pieces.flatMap((piece) => {
    if (piece.str.trim() === '' || !dotted.delete(piece.part)) return piece;
    return [{ ...piece, str: '• ', width: 0, hasEOL: false, fontName: '' }, piece];
  });
}
