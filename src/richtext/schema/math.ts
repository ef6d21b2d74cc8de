import { InputRule, mergeAttributes, Node } from '@tiptap/core';
import type { NodeType } from '@tiptap/pm/model';
import { scanInlineMath } from '../../../common/markdown/inlineMath';
import { htmlAttribute, textAttribute } from './attributes';
import { isPlainRange } from './isPlainRange';
import { firstFormula, writtenFormula } from './typedFormulas';
import { takenBackBy } from './typedMarks';

/**
 * Behind a digit the sign makes an amount of it, as in "5$和6$", unless a formula begins there, as in "25$^\circ$". After such a
 * sign as in "$HOME/bin:$" the name of a variable is yet to come. A bar ends "$|x|$", but not "$a|$".
 */
const TYPED_FORMULA =
  /(?:(?:(?<!\d)|(?=\$[\\^_a-z]))\$(?:[^$\n]*[^$\n/:|&@"([]|[^$\n]*\|[^$\n|]+\|+)\$|\\\([^\n]+\\\))$/i;

export const InlineMath = createMathNode(false);
export const BlockMath = createMathNode(true);

function createMathNode(isBlock: boolean): Node {
  const type = isBlock ? 'math-block' : 'math-inline';
  const delimiter = isBlock ? '$$' : '$';
  return Node.create({
    name: isBlock ? 'blockMath' : 'inlineMath',
    group: isBlock ? 'block' : 'inline',
    inline: !isBlock,
    atom: true,
    selectable: true,
    draggable: isBlock,
    addAttributes: () => htmlAttribute('latex', 'data-latex'),
    parseHTML: () => [{ tag: `[data-type="${type}"][data-latex]` }],
    renderHTML: ({ node, HTMLAttributes }) => [
      isBlock ? 'div' : 'span',
      mergeAttributes(HTMLAttributes, { 'data-type': type, class: type }),
      delimiter + textAttribute(node, 'latex') + delimiter,
    ],
    addInputRules() {
      // A digit makes an amount of it, as in "从$5到$6".
      return isBlock
        ? [firstFormula(this.type), writtenFormula(this.type)]
        : [inlineRule(this.type), takenBackBy(/\d$/, '$')];
    },
  });
}

function inlineRule(type: NodeType): InputRule {
  return new InputRule({
    find: TYPED_FORMULA,
    handler: ({ state: { tr }, range, match }) => {
      const text = match.input ?? '';
      const formula = scanInlineMath(text, match.index ?? 0);
      if (formula?.end !== text.length || !isPlainRange(tr.doc, range)) return null;
      const marks = tr.doc.resolve(range.to).marks();
      tr.replaceWith(range.from, range.to, type.create({ latex: formula.latex }, null, marks));
      return undefined;
    },
  });
}
