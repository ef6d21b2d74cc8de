import type { Token } from 'markdown-it';
import { createBlockParser, type ParseBlocks } from '../../../common/markdown/createBlockParser';

/** What Markdown can say as well, but for its place in the line. */
const PLAIN =
  /^(?:a|b|br|center|code|div|em|figcaption|figure|font|h[1-6]|hr|i|img|li|ol|p|picture|small|source|span|strong|su[bp]|table|tbody|td|th|thead|tr|ul)$/i;
const TAG = /<(\/?)([a-z][\w-]*)(?:"[^"]*"|'[^']*'|[^<>"'])*>/gi;
const EMPTY = /^(?:br|hr|img|source)$/i;
/** Pictures, titles and rules, and boxes that only centre them. */
const ARRANGED = /<(?:img|picture|center|h[1-6r])\b|<[^<>]*\salign\s*=/i;
/** Colours are meant, and no table of Markdown has merged cells or paragraphs. */
const MEANT =
  /<(?!img\b|source\b)[^<>]*\sstyle\s*=[^<>]*(?:color|background)|\s(?:col|row)span\s*=|<table\b[\s\S]*<(?:h\d|p|div|ul|ol|table)\b/i;
/** A line that begins with a picture or a comment is none of these boxes. */
const BEGINS_BOX = /^\s*<\/?(?:a|center|div|figure|h[1-6r]|p|picture|table)\b/i;
const HEADING = /<(h[1-6])\b[\s\S]*?<\/\1>/gi;
const BOX = /<\/?(?:p|div|center)\b[^<>]*>/gi;
/** Some write Markdown in a box. Only such as links and pictures is meant for sure. */
const MARKDOWN = /!\[|\[\[/;
const VERBATIM = /<(?:pre|code|script|style|textarea)\b|<!--/i;
/** To convert a megabyte takes seconds, and so do a few thousand boxes in one another. */
const LONGEST = 100_000;
const DEEPEST = 50;
const PICTURE = String.raw`!\[([^[\]\n]*)\]\(([^\s()]+)(?: "(?:\\.|[^"\\\n])*")?\)`;
const LINKED = new RegExp(String.raw`\[(${PICTURE})\]\(([^\s()]+)\)`, 'g');

let parser: Promise<ParseBlocks> | undefined;

/**
 * A README centres its title, its logo and its badges by blocks of HTML, of which a note would show the tags. Here they become
 * Markdown. A box can begin in one block and end in another, with Markdown between them.
 */
export async function readHtmlBlocks(text: string): Promise<string> {
  if (!ARRANGED.test(text)) return text;
  const blocks = (await findHtmlBlocks(text)).filter(({ level }) => level === 0);
  if (blocks.length === 0) return text;
  const { htmlToMarkdown } = await import('../htmlToMarkdown');
  const boxes = new OpenBoxes();
  const lines = text.split('\n');
  const written: string[] = [];
  let done = 0;
  for (const { map } of blocks) {
    const [from = 0, to = 0] = map ?? [];
    const html = lines.slice(from, to).join('\n');
    if (!boxes.leaveOut(html)) continue;
    written.push(...lines.slice(done, from));
    done = to;
    const markdown = MARKDOWN.test(html)
      ? html.replace(BOX, '').trim()
      : htmlToMarkdown(html.replace(HEADING, (heading) => heading.replace(BOX, ' ')));
    if (markdown) written.push(...(written.at(-1) ? [''] : []), markdown);
    // Each further blank line would be an empty paragraph.
    else if (!written.at(-1)) while (lines[done] === '') done++;
  }
  return [...written, ...lines.slice(done)].join('\n');
}

/** In the other blocks of HTML, such as a part that unfolds, pictures are shown only by tags. */
export async function writeTagsInHtml(text: string): Promise<string> {
  if (!/^ {0,3}<[a-z]/im.test(text) || !text.includes('![')) return text;
  const lines = text.split('\n');
  for (const { map } of await findHtmlBlocks(text)) {
    const [from = 0, to = 0] = map ?? [];
    if (VERBATIM.test(lines.slice(from, to).join('\n'))) continue;
    for (let at = from; at < to; at++) {
      lines[at] = (lines[at] ?? '')
        .replace(
          LINKED,
          (_link, picture: string, _name, _source, address: string) => `<a href="${address}">${picture}</a>`,
        )
        .replace(new RegExp(PICTURE, 'g'), (_picture, name: string, source: string) => {
          const address = source.replace(/^(?=images\/)/, 'app://');
          return `<img src="${address}" alt="${name.replaceAll('"', '&quot;')}">`;
        });
    }
  }
  return lines.join('\n');
}

async function findHtmlBlocks(text: string): Promise<Token[]> {
  parser ??= loadParser();
  return (await parser)(text).filter(({ type }) => type === 'html_block');
}

async function loadParser(): Promise<ParseBlocks> {
  const { default: MarkdownIt } = await import('markdown-it');
  return createBlockParser(new MarkdownIt({ html: true }));
}

/** Those that no block has closed yet. */
class OpenBoxes {
  private readonly open: { readonly name: string; readonly isLeftOut: boolean }[] = [];

  /** Whether the tags of the next block can go. */
  leaveOut(html: string): boolean {
    if (html.length > LONGEST) return false;
    const tags = Array.from(html.replace(/<!--[\s\S]*?-->/g, '').matchAll(TAG), ([, end, name = '']) => ({
      name: name.toLowerCase(),
      isEnd: end !== '',
    }));
    const inner: string[] = [];
    let depth = 0;
    const closed = tags.flatMap(({ name, isEnd }) => {
      if (!isEnd && !EMPTY.test(name)) depth = Math.max(depth, inner.push(name));
      if (!isEnd || inner.includes(name)) {
        if (isEnd) inner.length = inner.lastIndexOf(name);
        return [];
      }
      const at = this.open.findLastIndex((box) => box.name === name);
      return at < 0 ? [] : this.open.splice(at);
    });
    const isLeftOut =
      depth <= DEEPEST &&
      BEGINS_BOX.test(html) &&
      !(MARKDOWN.test(html) && /</.test(html.replace(BOX, ''))) &&
      tags.every(({ name }) => PLAIN.test(name)) &&
      !MEANT.test(html) &&
      closed.every((box) => box.isLeftOut) &&
      (closed.length > 0 || this.open.at(-1)?.isLeftOut || ARRANGED.test(html));
    this.open.push(...inner.map((name) => ({ name, isLeftOut })));
    return isLeftOut;
  }
}
