/*
 * Turns the flat tokens of one line into editor nodes in a single pass. Tokens that open or close
 * something only change the list of open marks, while leaves become nodes that get the marks open
 * at that moment. HTML tags are paired before the pass begins, so that each one can be judged when
 * it is reached. The position and the open marks are state of the reader, so it reads its line
 * once. `readLabel` needs none of this state and gives just the words, for picture descriptions
 * and embed titles.
 */
import { Mark, type Node, type Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { resolveTextColor } from '../../../../common/markdown/colors';
import { NO_BREAK_SPACE, ZERO_WIDTH_SPACE } from '../../../markdown/normalise/blanks';
import { textAttribute } from '../../schema/attributes';
import { findWikiLinks } from '../../schema/findWikiLinks';
import { writeLinkTarget } from '../writing/targets';
import { readEmbed } from './embeds';
import { isMeantLiterally } from './isMeantLiterally';
import { findMarkTags, markOfTag } from './markTags';

/** The content of a line. Among it are the pictures and embeds, which are blocks. */
export function readInline(schema: Schema, tokens: readonly Token[]): Node[] {
  return new InlineReader(schema, tokens).read();
}

class InlineReader {
  private readonly nodes: Node[] = [];
  /**
   * In the order of opening. Equal marks may stand here twice when they are nested, so that the
   * inner end leaves the outer one open.
   */
  private readonly openMarks: Mark[] = [];
  private readonly markTags: ReadonlyMap<Token, Mark>;
  private at = 0;

  constructor(
    private readonly schema: Schema,
    private readonly tokens: readonly Token[],
  ) {
    this.markTags = findMarkTags(schema, tokens);
  }

  read(): Node[] {
    // The step reads `this.at` anew, so a jump that `openLink` makes takes effect here.
    for (let token = this.tokens[0]; token; token = this.tokens[++this.at]) {
      // Both ends of a bare address are passed over, and the text between them is read like any
      // other.
      if (token.markup === 'linkify') continue;
      if (token.type === 'link_open') this.openLink(token);
      else if (token.nesting === 0) this.readLeaf(token);
      else
        this.follow(
          token.tag === 'a' ? this.findLink() : markOfTag(this.schema, token.tag),
          token.nesting > 0,
        );
    }
    return this.nodes;
  }

  private readLeaf(token: Token): void {
    const { schema } = this;
    const { type, content, markup } = token;
    if (type === 'softbreak' || type === 'hardbreak') this.addNode('hardBreak');
    else if (type === 'code_inline') this.add(schema.text(content), schema.mark('code'));
    else if (type === 'zezar_math_inline') this.addNode('inlineMath', { latex: content });
    else if (type === 'text_special' && isMeantLiterally(this.tokens, this.at)) {
      // For `\#tag` the "#" is followed by "t" and gets the mark; for `\# tag` it doesn't. This
      // goes past `addText`, which would drop or replace an escaped blank.
      this.add(schema.text(content), schema.mark('literal'));
    } else if (type === 'html_inline') this.readTag(token);
    else if (type === 'image') this.readImage(token);
    else if (type === 'wiki_link' || type === 'wiki_embed') this.readWikiLink(withoutBlankMarks(markup));
    else this.addText(content, this.markOfPlainText(token));
  }

  /** The constructs whose text holds no markup come as one token. */
  private markOfPlainText({ type, markup }: Token): Mark | undefined {
    const [opener = '', color = ''] = /^(?:@|(?:==)?\{(?:color:)?)([^{}]+)[{}]/i.exec(markup) ?? [];
    if (type === 'underline') return this.schema.mark('underline');
    if (type === 'custom_highlight') return this.schema.mark('highlight', { color });
    if (!type.startsWith('color_text')) return undefined;
    return this.schema.mark('textColor', { color: resolveTextColor(color), opener });
  }

  private readWikiLink(text: string): void {
    // Only a link that spans the whole text gets the mark. Otherwise the source stays as plain
    // text.
    const [link] = findWikiLinks(text);
    this.addText(text, link?.text === text ? this.schema.mark('wikiLink', link.attributes) : undefined);
  }

  private readTag(token: Token): void {
    const mark = this.markTags.get(token);
    if (mark) this.follow(mark, !token.content.startsWith('</'));
    else if (/^<br\s*\/?>$/i.test(token.content)) this.addNode('hardBreak');
    else this.addNode('verbatimInline', { source: withoutBlankMarks(token.content) });
  }

  private readImage(token: Token): void {
    // The picture is added without marks, so a link around it has to be kept in its attributes.
    const link = this.findLink();
    const image = this.schema.node('image', {
      src: token.attrGet('src'),
      alt: readLabel(token.children ?? []) || null,
      title: token.attrGet('title'),
      href: link ? textAttribute(link, 'href') : null,
      linkTitle: link?.attrs.title,
      reference: token.attrGet('reference'),
      linkReference: link?.attrs.reference,
    });
    this.nodes.push(image);
  }

  private openLink(token: Token): void {
    const attrs = {
      href: token.attrGet('href') ?? '',
      title: token.attrGet('title'),
      reference: token.attrGet('reference'),
    };
    // Links don't nest in Markdown, so the first closing token is the right one. If there is none,
    // the label runs to the end of the line.
    let end = this.at;
    while (end < this.tokens.length && this.tokens[end]?.type !== 'link_close') end++;
    const label = this.tokens.slice(this.at + 1, end);
    // An embed keeps only the words of its label, so a label with a picture in it stays a link.
    const embed = label.some(({ type }) => type === 'image')
      ? undefined
      : readEmbed(this.schema, attrs.href, readLabel(label));
    // The position stays at the opening token here, and the main pass reads the label with the
    // mark open.
    if (!embed && label.length > 0) {
      this.follow(this.schema.mark('link', attrs), true);
      return;
    }
    // Without a text there is nothing to carry the mark.
    if (embed) this.nodes.push(embed);
    else
      this.addNode('verbatimInline', {
        source: `[]${writeLinkTarget({ address: attrs.href, title: attrs.title })}`,
      });
    // The loop then steps past the closing token, so the label isn't read a second time.
    this.at = end;
  }

  private findLink(): Mark | undefined {
    return this.openMarks.findLast(({ type }) => type.name === 'link');
  }

  private follow(mark: Mark | undefined, opens: boolean): void {
    if (!mark) return;
    // Marks may close in another order than they opened: with bold and italic open, the end of
    // bold takes out the first and leaves italic. An end without a beginning changes nothing.
    const index = this.openMarks.findLastIndex((open) => open.eq(mark));
    if (opens) this.openMarks.push(mark);
    else if (index >= 0) this.openMarks.splice(index, 1);
  }

  private addText(text: string, mark?: Mark): void {
    // "a\nb" becomes a text, a break and a text, all with the same mark. Empty lines add no text,
    // since ProseMirror refuses empty text nodes.
    for (const [index, line] of withoutBlankMarks(text).split('\n').entries()) {
      if (index > 0) this.add(this.schema.node('hardBreak'), mark);
      if (line) this.add(this.schema.text(line), mark);
    }
  }

  private addNode(name: string, attrs?: Record<string, string>): void {
    this.add(this.schema.node(name, attrs));
  }

  private add(node: Node, own?: Mark): void {
    const marks = own ? [...this.openMarks, own] : this.openMarks;
    // `addToSet` puts the marks in the schema's order, leaves out doubles and respects marks that
    // exclude each other.
    this.nodes.push(node.mark(marks.reduce((set, mark) => mark.addToSet(set), Mark.none)));
  }
}

/** The marks have brought the blanks through the parser. The editor shows blanks as they are. */
function withoutBlankMarks(text: string): string {
  return text.replaceAll(NO_BREAK_SPACE, ' ').replaceAll(ZERO_WIDTH_SPACE, '');
}

/** The words of a label, without its markup. */
export function readLabel(tokens: readonly Token[]): string {
  const parts = tokens.map(({ type, children, content, markup }) => {
    if (children) return readLabel(children);
    if (type.startsWith('wiki_')) return markup;
    if (type === 'zezar_math_inline') return `$${content}$`;
    return type.endsWith('break') ? ' ' : content;
  });
  return withoutBlankMarks(parts.join(''));
}
