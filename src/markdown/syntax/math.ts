/*
 * Teaches a markdown-it parser to read formulas and to write them as HTML. While parsing, each
 * inline formula becomes a token with its LaTeX as `content`; while rendering, the two rules at
 * the end hand such content to `mathHtml`, along with whether it is a block and whether to draw
 * it.
 */
import type { MarkdownIt } from 'markdown-it';
import { InlineMathScanner } from '../../../common/markdown/inlineMath';
import { addMathBlocks } from '../../../common/markdown/mathBlock';
import { mathHtml } from '../mathHtml';
import { perText } from './perText';

interface MathOptions {
  /** Without it the elements are empty and only carry their LaTeX. */
  readonly render?: boolean;
}

/** Formulas: `$…$` or `\(…\)` in a line, `$$…$$` or `\[…\]` as a block. A parser takes it once. */
export function mathPlugin(
  md: MarkdownIt & { __zezarMathInstalled?: boolean },
  { render = true }: MathOptions = {},
): void {
  if (md.__zezarMathInstalled) return;
  md.__zezarMathInstalled = true;

  const scannerOf = perText((text) => new InlineMathScanner(text));
  // Stands before `escape`, which would otherwise take the backslash of `\(` for an escaped
  // bracket.
  md.inline.ruler.before('escape', 'zezar_math_inline', (state, silent) => {
    if (!/[$\\]/.test(state.src.charAt(state.pos))) return false;
    const formula = scannerOf(state).scan(state.pos);
    if (!formula || formula.end > state.posMax) return false;
    // In silent mode markdown-it only skips over the formula: no token is wanted, but the position
    // must still move.
    if (!silent) state.push('zezar_math_inline', '', 0).content = formula.latex;
    state.pos = formula.end;
    return true;
  });

  addMathBlocks(md);

  const renderFormula = (latex = '', isBlock: boolean) => mathHtml(latex, isBlock, render);
  md.renderer.rules.zezar_math_inline = (tokens, index) => renderFormula(tokens[index]?.content, false);
  md.renderer.rules.zezar_math_block = (tokens, index) => `${renderFormula(tokens[index]?.content, true)}\n`;
}
