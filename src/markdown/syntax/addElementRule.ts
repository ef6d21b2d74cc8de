import type { MarkdownIt, StateInline } from 'markdown-it';

/** An element that shows text as it stands, without markup inside. */
export interface TextElement {
  readonly tag: 'a' | 'div' | 'mark' | 'span' | 'u';
  /** Those without a value are left out. */
  readonly attributes: Readonly<Record<string, string | undefined>>;
  readonly text: string;
  /** Behind the last character of its Markdown. */
  readonly end: number;
}

/** Answers nothing where no such element begins. */
type ReadElement = (state: StateInline) => TextElement | undefined;

/**
 * Adds an inline construct. Its turn comes before the named rule, and after the constructs added there earlier. `wrap` is
 * given the escaped text.
 */
export function addElementRule(
  md: MarkdownIt,
  before: string,
  name: string,
  read: ReadElement,
  wrap = (html: string) => html,
): void {
  md.inline.ruler.before(before, name, (state, silent) => {
    const element = read(state);
    if (!element) return false;
    if (!silent) {
      const token = state.push(name, element.tag, 0);
      for (const [attribute, value] of Object.entries(element.attributes)) {
        if (value !== undefined) token.attrPush([attribute, value]);
      }
      token.content = element.text;
      token.markup = state.src.slice(state.pos, element.end);
    }
    state.pos = element.end;
    return true;
  });
  md.renderer.rules[name] = (tokens, index, _options, _env, renderer) => {
    const token = tokens[index];
    if (!token) return '';
    const text = md.utils.escapeHtml(token.content).replaceAll('\n', '<br>\n');
    return `<${token.tag}${renderer.renderAttrs(token)}>${wrap(text)}</${token.tag}>`;
  };
}
