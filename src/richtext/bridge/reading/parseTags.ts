/*
 * Splits HTML into inline tokens with a parser that knows only tags and entities, and three more
 * rules that are tried before the one for tags. These give code, formulas, links and pictures in a
 * fixed spelling the token types of Markdown; other spellings remain plain tags. Attribute values
 * are read by the same parser again, which turns their entities into characters.
 */
import MarkdownIt, { type Token } from 'markdown-it';
import { NO_BREAK_SPACE } from '../../../markdown/normalise/blanks';
import { isSafeTarget } from './parser';

/** Markdown means nothing inside a block of HTML. */
const tagParser = new MarkdownIt('zero', { html: true }).enable(['html_inline', 'entity']);
// Keeps entities as tokens of their own instead of joining them with the text around them.
tagParser.core.ruler.disable('text_join');

/** What stands in a block of HTML. Code, formulas, links and pictures get the tokens that they have in Markdown. */
export function parseTags(html: string): Token[] {
  return tagParser.parseInline(html, {})[0]?.children ?? [];
}

/** They hold words alone. */
const CODE_OR_FORMULA =
  /<code>([^<]+)<\/code>|<span data-type="math-inline" data-latex="[^"]*">\$([^<]+)\$<\/span>/y;
tagParser.inline.ruler.before('html_inline', 'code_or_formula', (state, silent) => {
  // A sticky expression matches only at `lastIndex`, so it has to be set to the current position
  // before each try.
  CODE_OR_FORMULA.lastIndex = state.pos;
  const [found, code, latex = ''] = CODE_OR_FORMULA.exec(state.src) ?? [];
  if (!found) return false;
  if (!silent)
    state.push(code ? 'code_inline' : 'zezar_math_inline', '', 0).content = readWords(code ?? latex);
  state.pos += found.length;
  return true;
});

/**
 * The label can't reach past another link tag or the edge of a cell, so a link without its end
 * doesn't swallow the next cell.
 */
const LINK = /<a href="([^"]*)"(?: title="([^"]*)")?>((?:(?!<\/?(?:a|td|th|tr)\b).)*)<\/a>/sy;
const PICTURE = /<img src="([^"]*)"(?: title="([^"]*)")? alt="([^"]*)">/y;
tagParser.inline.ruler.before('html_inline', 'link', (state, silent) => {
  LINK.lastIndex = state.pos;
  const [found, address = '', title = '', label = ''] = LINK.exec(state.src) ?? [];
  // The target is checked with its entities read, the form in which it is stored. If it is
  // refused, the tag rule gets its turn.
  if (!found || !isSafeTarget(readWords(address))) return false;
  const end = state.pos + found.length;
  if (!silent) {
    setTarget(state.push('link_open', 'a', 1), 'href', address, title);
    const { posMax } = state;
    // The label is read in the same state, narrowed to the stretch before `</a>`. Afterwards the
    // old end must come back, or the rest of the text would not be read.
    state.posMax = end - '</a>'.length;
    state.pos = state.posMax - label.length;
    tagParser.inline.tokenize(state);
    state.posMax = posMax;
    state.push('link_close', 'a', -1);
  }
  state.pos = end;
  return true;
});
tagParser.inline.ruler.before('html_inline', 'picture', (state, silent) => {
  PICTURE.lastIndex = state.pos;
  const [found, address = '', title = '', alt = ''] = PICTURE.exec(state.src) ?? [];
  if (!found || !isSafeTarget(readWords(address))) return false;
  if (!silent) {
    const token = state.push('image', 'img', 0);
    setTarget(token, 'src', address, title);
    token.children = parseTags(alt);
  }
  state.pos += found.length;
  return true;
});

function setTarget(token: Token, name: 'href' | 'src', address: string, title: string): void {
  token.attrSet(name, readWords(address));
  if (title) token.attrSet('title', readWords(title));
}

/** Their entities are letters. */
function readWords(html: string): string {
  return parseTags(html)
    .map(({ content }) => content)
    .join('')
    .replaceAll(NO_BREAK_SPACE, ' ');
}
