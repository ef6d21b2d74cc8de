import { isEscaped, scanInlineMath } from '../../../../common/markdown/inlineMath';
import { textAttribute } from '../../schema/attributes';
import type { References } from '../reading/parser';
import { type Escape, escapeLineStart, escapeText, keepIndent, toEntities } from './escapes';
import { markForms } from './markForms';
import type { Leaf, Part, Span } from './spans';
import { isShownAsLink, writeLinkTarget, writeReference } from './targets';

/**
 * A paragraph begins its line, and in a list its blanks there would be indentation. A task's text follows its box. That of
 * a heading or a cell has one line only.
 */
export type Place = 'paragraph' | 'item' | 'task' | 'line';

/** What is done to make a text read back: an escape is applied, or a span is written as its HTML tag. */
export type Precaution = Escape | Span;

/** Writes the parts of a line with the given precautions, and doesn't ask whether they are enough. */
export class InlineWriter {
  private written = '';
  private startsLine: boolean;
  private readonly leaves: readonly Leaf[];
  private leafIndex = 0;
  private readonly escapes: ReadonlySet<Escape>;

  constructor(
    private readonly parts: readonly Part[],
    private readonly place: Place,
    private readonly precautions: ReadonlySet<Precaution>,
    private readonly references: References,
  ) {
    this.leaves = listParts(parts).filter((part) => part.kind !== 'span');
    this.escapes = new Set([...precautions].filter((precaution) => typeof precaution === 'string'));
    this.startsLine = place === 'paragraph' || place === 'item';
  }

  write(): string {
    this.writeParts(this.parts, this.escapes);
    return this.written;
  }

  private writeParts(parts: readonly Part[], escapes: ReadonlySet<Escape>): void {
    for (const part of parts) {
      if (part.kind !== 'span') {
        this.writeLeaf(part, escapes);
        this.leafIndex += 1;
      } else if (part.mark.type.name === 'link') this.writeLink(part, escapes);
      else this.writeSpan(part, escapes);
    }
  }

  private writeSpan(span: Span, escapes: ReadonlySet<Escape>): void {
    const { delimiters, tag } = markForms(span.mark);
    const [open, close] = this.precautions.has(span) ? tag : delimiters;
    this.add(open);
    this.writeParts(span.children, escapes);
    this.add(close);
  }

  /** With the precaution, a link spells out its target. */
  private writeLink(link: Span, escapes: ReadonlySet<Escape>): void {
    const { mark, children } = link;
    const target = {
      address: textAttribute(mark, 'href'),
      title: mark.attrs.title,
      reference: mark.attrs.reference,
    };
    const isShort = !this.precautions.has(link);
    if (isShort && isOwnAddress(link)) {
      this.add(`<${target.address}>`);
      this.leafIndex += 1;
      return;
    }
    this.startLink();
    this.add('[');
    const start = this.written.length;
    this.writeParts(children, new Set([...escapes, ...LABEL_ESCAPES]));
    const reference = isShort
      ? writeReference(this.written.slice(start), target, this.references)
      : undefined;
    this.add(`]${reference ?? writeLinkTarget(target)}`);
  }

  /** Behind an exclamation mark it would be a picture. */
  private startLink(): void {
    const last = this.written.length - 1;
    if (this.written[last] === '!' && !isEscaped(this.written, last))
      this.written = `${this.written.slice(0, last)}\\!`;
  }

  private writeLeaf({ kind, text }: Leaf, escapes: ReadonlySet<Escape>): void {
    if (kind === 'text') this.writeText(escapeText(text, escapes));
    else if (kind === 'literal') this.writeText(writeLiteral(text, escapes));
    else if (kind === 'code') this.add(writeCodeSpan(text));
    else if (kind === 'inlineMath') this.add(this.writeFormula(text));
    else if (kind === 'hardBreak') this.writeBreak();
    else {
      // A link without words.
      if (text.startsWith('[')) this.startLink();
      this.add(this.place === 'line' ? text.replaceAll('\n', ' ') : text);
    }
  }

  private writeText(text: string): void {
    if (!this.startsLine) {
      this.add(text);
      return;
    }
    const words = text.replace(/^[ \t]+/, '');
    const blanks = text.slice(0, text.length - words.length);
    const isAlone = words === '' && this.neighbour(1)?.kind === 'hardBreak';
    const holds = this.place === 'paragraph' && /^ {0,3}$/.test(blanks) && !isAlone;
    this.add((holds ? blanks : keepIndent(blanks)) + escapeLineStart(words));
  }

  private writeBreak(): void {
    if (this.place === 'line') {
      this.add('<br>');
      return;
    }
    // A bare line end beside another would end the paragraph.
    const isBare = this.written !== '' && ![-1, 1].some((side) => this.neighbour(side)?.kind === 'hardBreak');
    this.add(isBare ? '\n' : '\\\n');
    this.startsLine = true;
  }

  /** Dollars don't hold around a blank at the edge, nor before a digit, and some not before a name. */
  private writeFormula(latex: string): string {
    const before = this.written.slice(-1) === '$' ? '$' : '';
    const [after = ''] = /^(?:\d|[_(]?[a-z]|\{)/i.exec(this.neighbour(1)?.text ?? '') ?? [];
    const holds = scanInlineMath(`${before}$${latex}$${after}`, before.length)?.latex === latex;
    return holds ? `$${latex}$` : `\\(${latex}\\)`;
  }

  private neighbour(offset: number): Leaf | undefined {
    return this.leaves[this.leafIndex + offset];
  }

  private add(text: string): void {
    this.written += text;
    if (text) this.startsLine = false;
  }
}

const LABEL_ESCAPES: readonly Escape[] = ['openingBrackets', 'closingBrackets', 'wikiLinks'];

/** Every part, each before those inside it. */
export function listParts(parts: readonly Part[]): Part[] {
  return parts.flatMap((part) => (part.kind === 'span' ? [part, ...listParts(part.children)] : part));
}

/** The preview would show such an address twice, since it makes no link of it. */
function isOwnAddress({ mark: { attrs }, children: [text, ...more] }: Span): boolean {
  const isSame = text?.kind === 'text' && text.text === attrs.href && more.length === 0;
  return (
    isSame && !attrs.title && /^[a-z][a-z\d+.-]+:[^\s<>]*$/i.test(attrs.href) && !isShownAsLink(attrs.href)
  );
}

function writeLiteral(text: string, escapes: ReadonlySet<Escape>): string {
  return text.replace(/([#[\]!])|[^#[\]!]+/g, (run, sign?: string) =>
    sign ? `\\${sign}` : toEntities(escapeText(run, escapes)),
  );
}

export function writeCodeSpan(code: string): string {
  const runs = new Set(code.match(/`+/g));
  let ticks = '`';
  while (runs.has(ticks)) ticks += '`';
  const padding = /^`|`$|^ .*[^ ].* $/s.test(code) ? ' ' : '';
  return ticks + padding + code + padding + ticks;
}
