import type { MarkdownIt } from 'markdown-it';
import { addElementRule } from './addElementRule';
import { findCloser } from './findCloser';

/** `++text++` */
export function underlinePlugin(md: MarkdownIt): void {
  addElementRule(md, 'emphasis', 'underline', (state) => {
    const start = state.pos + 2;
    if (!state.src.startsWith('++', state.pos) || endsWord(state.src, state.pos)) return undefined;
    const closer = findCloser(state, '++', start);
    if (closer <= start) return undefined;
    return { tag: 'u', attributes: {}, text: state.src.slice(start, closer), end: closer + 2 };
  });
}

/** As in "C++ and C++" or "i++; j++". */
function endsWord(text: string, position: number): boolean {
  return /[a-z\d]/i.test(text.charAt(position - 1)) && /[\s\p{P}]/u.test(text.charAt(position + 2));
}
