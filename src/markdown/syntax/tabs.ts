import type { MarkdownIt } from 'markdown-it';

const INDENTED_LINE = /\n(\t+)/y;

/** Shows the tabs of a text, such as those of pasted code. Markdown drops them at the beginning of a line, and pages elsewhere. */
export function tabsPlugin(md: MarkdownIt): void {
  md.inline.ruler.before('newline', 'zezar_tabs', (state, silent) => {
    INDENTED_LINE.lastIndex = state.pos;
    const [{ length } = '', tabs] = INDENTED_LINE.exec(state.src) ?? [];
    if (!tabs) return false;
    if (!silent) {
      state.pending = state.pending.replace(/ +$/, '');
      state.push('softbreak', 'br', 0);
      state.pending += tabs;
    }
    state.pos += length;
    return true;
  });
  const { text } = md.renderer.rules;
  md.renderer.rules.text = (...given) =>
    (text?.(...given) ?? '').replace(/\t+/g, '<span class="markdown-tabs">$&</span>');
}
