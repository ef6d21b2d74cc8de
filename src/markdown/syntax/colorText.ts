import type { MarkdownIt, StateInline } from 'markdown-it';
import { resolveTextColor, TEXT_COLOR } from '../dialect/colors';
import { addElementRule, type TextElement } from './addElementRule';
import type { ClassOption } from './classOption';
import { findCloser } from './findCloser';

const LONG_OPENER = new RegExp(`{(?:color:)?(${TEXT_COLOR})}`, 'iy');
const SHORT_OPENER = new RegExp(`@(${TEXT_COLOR}){`, 'iy');
/** Either ends either opener. */
const LONG_CLOSERS = ['{/}', '{/color}'] as const;

/** `{red}text{/}` or `{color:red}text{/color}`, and `@red{text}` */
export function colorTextPlugin(
  md: MarkdownIt,
  { className = 'markdown-color-text' }: ClassOption = {},
): void {
  const addRule = (name: string, opener: RegExp, closers: readonly string[]) =>
    addElementRule(md, 'emphasis', name, (state) => readColored(state, className, opener, closers));
  addRule('color_text', LONG_OPENER, LONG_CLOSERS);
  addRule('color_text_short', SHORT_OPENER, ['}']);
}

function readColored(
  state: StateInline,
  className: string,
  opener: RegExp,
  closers: readonly string[],
): TextElement | undefined {
  opener.lastIndex = state.pos;
  const match = opener.exec(state.src);
  if (!match) return undefined;
  const [{ length }, color = ''] = match;
  const start = state.pos + length;
  const [closer] = closers
    .map((mark) => ({ mark, at: findCloser(state, mark, start) }))
    .filter(({ at }) => at >= 0)
    .sort((one, other) => one.at - other.at);
  if (!closer || closer.at === start) return undefined;
  return {
    tag: 'span',
    attributes: {
      class: `${className} ${className}-${color}`,
      style: `color: ${resolveTextColor(color)}`,
    },
    text: state.src.slice(start, closer.at),
    end: closer.at + closer.mark.length,
  };
}
