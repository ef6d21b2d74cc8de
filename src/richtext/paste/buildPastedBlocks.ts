/*
 * Turns plain text into ProseMirror blocks line by line. The Markdown parser only tells which
 * lines are code and which are a block formula; the text itself comes from the split lines. These
 * go into a collector, which keeps one open paragraph and a count of blank lines until the next
 * content shows what they amount to.
 */
import type { Mark, Node, Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { parseBlocks } from '../../markdown/parseBlocks';
import { buildPastedInline } from './buildPastedInline';
import { isBlockFormula } from './pasteParser';

/**
 * Plain text as blocks: lines that follow each other are one paragraph, and each further blank line an empty one. Addresses and
 * formulas become such, unless it is meant literally.
 */
export function buildPastedBlocks(
  schema: Schema,
  text: string,
  marks: readonly Mark[],
  isLiteral = false,
): Node[] {
  const tokens = parseBlocks(text);
  // A blank line in code is thus a line of its paragraph and doesn't end it.
  const codeLines = new Set(
    tokens.filter(({ type }) => /^(?:fence|code_block)$/.test(type)).flatMap(linesOf),
  );
  // Keyed by the first line of each formula, where the loop below meets it.
  const formulas = new Map(
    tokens.filter((token) => !isLiteral && isBlockFormula(token)).map((token) => [token.map?.[0], token]),
  );
  const blocks = new Blocks(schema);
  const lines = text.split('\n');
  for (let at = 0; at < lines.length; at++) {
    const line = lines[at] ?? '';
    const formula = formulas.get(at);
    if (formula) {
      blocks.addBlock(schema.node('blockMath', { latex: formula.content }));
      at = linesOf(formula).at(-1) ?? at;
    } else if (codeLines.has(at)) blocks.addLine(line ? [schema.text(line, marks)] : []);
    else if (line.trim() === '') blocks.addBlankLine();
    else blocks.addLine(isLiteral ? [schema.text(line, marks)] : buildPastedInline(schema, line, marks));
  }
  return blocks.finish();
}

function linesOf({ map }: Token): number[] {
  // The end is exclusive, and a token without a map has no lines.
  const [first = 0, end = 0] = map ?? [];
  return Array.from({ length: end - first }, (_, index) => first + index);
}

class Blocks {
  private readonly blocks: Node[] = [];
  private paragraph?: Node[];
  private blankLines = 0;

  constructor(private readonly schema: Schema) {}

  addLine(content: Node[]): void {
    if (this.paragraph) {
      this.paragraph.push(this.schema.node('hardBreak'), ...content);
      return;
    }
    this.addEmptyParagraphs();
    this.paragraph = content;
  }

  addBlankLine(): void {
    this.closeParagraph();
    this.blankLines++;
  }

  addBlock(block: Node): void {
    this.closeParagraph();
    this.addEmptyParagraphs();
    this.blocks.push(block);
  }

  finish(): Node[] {
    this.closeParagraph();
    // Blank lines at the end are dropped, and a text of nothing else still gives one paragraph.
    return this.blocks.length > 0 ? this.blocks : [this.schema.node('paragraph')];
  }

  private closeParagraph(): void {
    if (this.paragraph) this.blocks.push(this.schema.node('paragraph', null, this.paragraph));
    this.paragraph = undefined;
  }

  private addEmptyParagraphs(): void {
    // The first blank line merely separates: two between "b" and "c" leave one empty paragraph.
    // Those ahead of the first block are dropped, and without a blank line the count is -1, which
    // adds none.
    const count = this.blocks.length > 0 ? this.blankLines - 1 : 0;
    for (let added = 0; added < count; added++) this.blocks.push(this.schema.node('paragraph'));
    this.blankLines = 0;
  }
}
