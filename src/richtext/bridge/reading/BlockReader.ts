import type { Node, Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { tableBlocksToHtml } from '../../../../common/markdown/tableBlocksToHtml';
import { normalizeEditorMarkdown } from '../../../markdown/normalise/normalizeEditorMarkdown';
import { isEmptyParagraph } from '../isEmptyParagraph';
import { readHtmlTable } from './htmlTable';
import { readInline } from './InlineReader';
import { createItem, createLists, readLoneTodoLink, readTaskItem, takeTaskBox } from './lists';
import { readTodoList } from './readTodoList';
import { createCell, createTextblocks } from './textblocks';

/** Makes nodes of the parser's tokens. No HTML stands between them, so nothing of a note is ever handed to the browser. */
export class BlockReader {
  /**
   * Index of the next token. While a token is being read, the cursor already stands behind it.
   */
  private at = 0;

  constructor(
    private readonly schema: Schema,
    private readonly tokens: readonly Token[],
  ) {}

  readAll(): Node[] {
    return this.readChildren((token) => this.readBlock(token));
  }

  /** Up to and with the token that closes their parent. */
  private readChildren(read: (token: Token) => readonly Node[]): Node[] {
    const nodes: Node[] = [];
    // Nesting is 1 for an opening token, 0 for one that stands alone and -1 for a closing one. The
    // closing token ends the loop but has been stepped over by then. The end of the tokens ends it
    // too.
    for (let token = this.tokens[this.at++]; token && token.nesting >= 0; token = this.tokens[this.at++]) {
      nodes.push(...read(token));
    }
    return nodes;
  }

  private readBlock(token: Token): readonly Node[] {
    const { schema } = this;
    switch (token.type) {
      case 'paragraph_open':
        return this.readParagraph(token);
      case 'heading_open':
        return createTextblocks(
          this.readText(),
          schema.node('heading', { level: Number(token.tag.slice(1)) }),
        );
      case 'blockquote_open': {
        const content = this.readAll();
        // A lone ">" has no blocks inside, so the quote gets an empty paragraph.
        return [schema.node('blockquote', null, content.length > 0 ? content : schema.node('paragraph'))];
      }
      case 'bullet_list_open':
      case 'ordered_list_open':
        return this.readList(token);
      case 'table_open':
        return [schema.node('table', null, this.readRows())];
      case 'fence':
      case 'code_block':
        return [this.readCode(token)];
      case 'zezar_math_block':
        return [schema.node('blockMath', { latex: token.content })];
      case 'hr':
        return [schema.node('horizontalRule')];
      default: {
        // Tokens without a case of their own keep their source. It is tried as an HTML table first
        // and stays verbatim if it isn't one.
        const source = normalizeEditorMarkdown(token.content).replace(/\n+$/, '');
        return [readHtmlTable(schema, tableBlocksToHtml(source)) ?? schema.node('verbatimBlock', { source })];
      }
    }
  }

  /** What stands between the token just read and its closing one. */
  private readText(): Node[] {
    const children = this.tokens[this.at]?.children ?? [];
    // Steps over the inline token and the closing one behind it.
    this.at += 2;
    return readInline(this.schema, children);
  }

  private readParagraph({ hidden }: Token): readonly Node[] {
    // The cursor stands behind the opening token, so the one before the paragraph is two back.
    // This has to be asked before readText moves on.
    const beginsItem = this.tokens[this.at - 2]?.type === 'list_item_open';
    const inline = this.tokens[this.at]?.children ?? [];
    const content = this.readText();
    const todos =
      hidden || beginsItem
        ? undefined
        : (readLoneTodoLink(this.schema, content) ?? readTodoList(this.schema, inline));
    return todos ? [todos] : createTextblocks(content, this.schema.node('paragraph'));
  }

  private readCode({ info, content }: Token): Node {
    // "ts title=a" gives the language "ts" and the meta "title=a". An empty info gives null and an
    // empty meta.
    const [, language, meta = ''] = /^(\S+)\s*(.*)$/s.exec(info.trim()) ?? [];
    // Only the line break that ends the last line goes, so blank lines at the end of the code
    // stay: "a\n\n" becomes "a\n".
    const code = content.replace(/\n$/, '');
    return this.schema.node(
      'codeBlock',
      { language: language ?? null, meta },
      code ? this.schema.text(code) : [],
    );
  }

  private readList(list: Token): readonly Node[] {
    const start = this.at;
    const items = this.readChildren(() => [this.readItem()]);
    // Items stand one level below their list and their paragraphs two. Paragraphs of nested lists
    // lie deeper and have no say. One that isn't hidden makes the whole list loose.
    const tight = !this.tokens
      .slice(start, this.at)
      .some(({ type, level, hidden }) => type === 'paragraph_open' && level === list.level + 2 && !hidden);
    // The parser leaves the attribute out where a list starts at 1. Bullet lists have no start at
    // all.
    const first = list.type === 'ordered_list_open' ? Number(list.attrGet('start') ?? 1) : undefined;
    return createLists(this.schema, items, { tight, start: first });
  }

  private readItem(): Node {
    const { schema } = this;
    const text = this.tokens[this.at]?.type === 'paragraph_open' ? this.tokens[this.at + 1] : undefined;
    const checked = text && takeTaskBox(text);
    // False is an empty box, so only undefined means that there is none. The cursor hasn't moved
    // yet, and the first paragraph is read with the rest.
    if (checked === undefined) return createItem(schema, 'listItem', null, this.readItemContent());
    // Past the opening of the paragraph, since readText expects to stand at the inline token.
    this.at += 1;
    const line = this.readText();
    return readTaskItem(schema, checked, line, this.readItemContent());
  }

  private readItemContent(): Node[] {
    const content = this.readAll();
    // Empty paragraphs go from the end only. If there is nothing else, the index is -1 and the
    // content comes out empty.
    return content.slice(0, content.findLastIndex((node) => !isEmptyParagraph(node)) + 1);
  }

  private readRows(): Node[] {
    // Head and body of a table are no nodes here. Their rows are read by another call and join one
    // flat list.
    return this.readChildren((token) =>
      token.type === 'tr_open'
        ? [
            this.schema.node(
              'tableRow',
              null,
              this.readChildren((cell) => [this.readCell(cell)]),
            ),
          ]
        : this.readRows(),
    );
  }

  private readCell(token: Token): Node {
    // The parser gives the alignment as a style: "text-align:center" becomes "center". Null stands
    // for a column without one.
    const align = token.attrGet('style')?.replace('text-align:', '') ?? null;
    return createCell(this.schema, token.tag, { align }, this.readText());
  }
}
