import MarkdownItParser, { type MarkdownIt, type StateInline } from 'markdown-it';

type InlineRule = (state: StateInline, silent: boolean) => boolean;

const LAST_LABEL = /\[((?:\\.|[^\\[\]])+)\](\[\])?$/s;

/** A link or picture that names a definition is written that way again. Its token gets that end of it as `reference`. */
export function keepLabelsPlugin(md: MarkdownIt): void {
  for (const name of ['link', 'image']) {
    const { ruler } = new MarkdownItParser().inline;
    ruler.enableOnly(name);
    for (const rule of ruler.getRules('')) md.inline.ruler.at(name, keepLabel(rule));
  }
}

function keepLabel(rule: InlineRule): InlineRule {
  return (state, silent) => {
    const { pos, tokens } = state;
    const first = tokens.length;
    if (!rule(state, silent)) return false;
    if (silent || state.src[state.pos - 1] !== ']') return true;
    const source = state.src.slice(pos, state.pos).replace(/^!/, '').replace(/\s+/g, ' ');
    const [reference] = LAST_LABEL.exec(source) ?? [];
    const token = tokens.slice(first).find(({ type }) => type !== 'text');
    if (reference) token?.attrSet('reference', reference === source ? source : `]${reference}`);
    return true;
  };
}
