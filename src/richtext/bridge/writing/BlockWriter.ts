/*
 * Writes a block and everything inside it as Markdown. `write` picks the form by node type and
 * sends text and leaves to their own writers; containers go through `writeBlocks`, which writes
 * the children and counts the empty paragraphs between them, and `joinBlocks`, which turns those
 * counts into line ends. Lists add a marker and an indentation to each item. Nested blocks come
 * back through `write`, so each level indents or quotes text that is already complete.
 */
import type { Node } from '@tiptap/pm/model';
import { textAttribute } from '../../schema/attributes';
import { isEmptyParagraph } from '../isEmptyParagraph';
import type { References } from '../reading/parser';
import { keepIndent } from './escapes';
import { writeBlockMath, writeCodeBlock, writeEmbed, writeImage, writeTodoLink } from './leafBlocks';
import {
  chooseListSign,
  firstNumber,
  isList,
  isOneMixedList,
  mayTouch,
  readListSign,
  type WrittenBlock,
} from './listRules';
import { writeInline } from './writeInline';
import { writeTable } from './writeTable';

interface Written extends WrittenBlock {
  /** Empty paragraphs above it. */
  readonly gap: number;
}

/**
 * `indent` is the number of blanks before the item's later lines. For a task it is less than the
 * length of the marker.
 */
interface Item {
  readonly marker: string;
  readonly indent: number;
  readonly blocks: readonly Written[];
}

/** The written form of every block. */
export class BlockWriter {
  constructor(
    private readonly references: References,
    private readonly isInList = false,
  ) {}

  /** `sign` is for a list: its bullet, or what follows its numbers. */
  write(node: Node, sign = chooseListSign(node, [])): string {
    // The new writer passes its flag on to whatever lies inside, so a paragraph in a quote in an
    // item also counts as in a list.
    if (isList(node)) return new BlockWriter(this.references, true).writeList(node, sign);
    switch (node.type.name) {
      case 'heading':
        return this.writeHeading(node);
      case 'blockquote':
        // With every gap at 0, empty paragraphs in a quote are dropped. The empty lines left
        // between blocks get a bare ">", since without it the quote would end there.
        return joinBlocks(
          this.writeBlocks(node.children).map((block) => ({ ...block, gap: 0 })),
          false,
        )
          .split('\n')
          .map((line) => (line ? `> ${line}` : '>'))
          .join('\n');
      case 'codeBlock':
        return writeCodeBlock(node);
      case 'blockMath':
        return writeBlockMath(node);
      case 'horizontalRule':
        // In an item, dashes would underline the text above them or join the bullet before them.
        return this.isInList ? '___' : '---';
      case 'image':
        return writeImage(node, this.references);
      case 'whiteboardEmbed':
      case 'widgetEmbed':
      case 'todoListEmbed':
        return writeEmbed(node);
      case 'table':
        return writeTable(node, this.references);
      case 'verbatimBlock':
        return textAttribute(node, 'source').replace(/^ +/, '');
      default:
        if (!node.inlineContent) return joinBlocks(this.writeBlocks(node.children), false);
        return writeInline(node.children, this.isInList ? 'item' : 'paragraph', this.references);
    }
  }

  private writeHeading(heading: Node): string {
    // An empty heading of level 2 is "##", with no blank behind it.
    const text = writeInline(heading.children, 'line', this.references).replace(/^[ \t]+/, '');
    // Hashes at the end would be taken for closing ones.
    return `${'#'.repeat(heading.attrs.level)}${text && ' '}${text.replace(/(?<=^|\s)#+\s*$/, '\\$&')}`;
  }

  /** Empty paragraphs at either end are left out. */
  private writeBlocks(nodes: readonly Node[]): Written[] {
    const blocks: Written[] = [];
    let gap = 0;
    for (const node of nodes) {
      const above = blocks.at(-1);
      // Two lists of one type with the same sign would read back as a single list, even with empty
      // lines between them. So the sign of the list above is taken.
      const taken = above?.node.type === node.type ? [readListSign(above.text)] : [];
      const text = isEmptyParagraph(node) ? '' : this.write(node, chooseListSign(node, taken));
      if (text) blocks.push({ node, text, gap: above ? gap : 0 });
      // The gap goes to the next block that has text. For "a", two empty paragraphs and "b", the
      // gap of "b" is 2; a count at the end goes to no block.
      gap = text ? 0 : gap + 1;
    }
    return blocks;
  }

  private writeList(list: Node, sign: string): string {
    const items = list.children.map((item, index): Item => {
      if (item.type.name === 'taskItem') return this.writeTask(item, sign);
      const marker = `${list.type.name === 'orderedList' ? firstNumber(list) + index : ''}${sign} `;
      // Later lines must line up with the text behind the marker: "9. " needs 3 blanks, "10. "
      // needs 4.
      return { marker, indent: marker.length, blocks: this.writeBlocks(item.children).map(escapeTaskBox) };
    });
    // One item that needs an empty line makes the whole list loose.
    const isTight = list.attrs.tight && items.every(({ blocks }) => canBeTight(blocks));
    return items.map((item) => layOutItem(item, isTight)).join(isTight ? '\n' : '\n\n');
  }

  private writeTask(item: Node, sign: string): Item {
    const reference = textAttribute(item, 'todoRef');
    const line = item.child(0);
    const text = reference ? writeTodoLink(item) : writeInline(line.children, 'task', this.references);
    const below = this.writeBlocks(item.children.slice(1));
    // Without text, a picture moves up beside the box. Other blocks stay below the empty line.
    const beginsWithPicture = text === '' && below[0]?.node.type.name === 'image';
    const blocks = beginsWithPicture ? below : [{ node: line, text, gap: 0 }, ...below];
    // The box is part of the item's text, so only the bullet and its blank count for the
    // indentation.
    return { marker: `${sign} [${item.attrs.checked ? 'x' : ' '}] `, indent: 2, blocks };
  }
}

/** An ordinary item whose text begins like a task. */
function escapeTaskBox(block: Written, index: number): Written {
  // Only the first block stands right behind the marker, where "[x] a" would be a task. It becomes
  // "[x\] a".
  return index > 0 ? block : { ...block, text: block.text.replace(/^\[([ xX])\](?=\s|$)/, '[$1\\]') };
}

function canBeTight(blocks: readonly Written[]): boolean {
  return blocks.every((block, index) => {
    const above = blocks[index - 1];
    return !above || (block.gap === 0 && mayTouch(above, block));
  });
}

function layOutItem({ marker, indent, blocks }: Item, isTight: boolean): string {
  // The first line of a table would take the marker into its first cell.
  const start = blocks[0]?.node.type.name === 'table' ? '\n' : '';
  // Only the last of several line ends gets blanks, so empty lines stay empty: with an indent of
  // 2, "a\n\nb" becomes "a\n\n  b".
  const text = (start + joinBlocks(blocks, isTight)).replace(/\n(?!\n)/g, `\n${' '.repeat(indent)}`);
  return (blocks.length === 0 || start ? marker.trimEnd() : marker) + text;
}

function joinBlocks(blocks: readonly Written[], isTight: boolean): string {
  return blocks
    .map(({ node, text, gap }, index) => {
      const above = blocks[index - 1];
      if (!above) return text;
      const touches = gap === 0 && (isTight || isOneMixedList(above.node, node));
      // Behind a list, a text with blanks before it would go on in the last item.
      const placed = isList(above.node) ? text.replace(/^ +/, keepIndent) : text;
      // A gap of 0 gives two line ends, hence one empty line; a gap of 2 gives four.
      return '\n'.repeat(touches ? 1 : gap + 2) + placed;
    })
    .join('');
}
