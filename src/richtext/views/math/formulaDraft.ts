/**
 * Reduces a typed or pasted draft to bare LaTeX and appends ready-made templates to it.
 */
export const MATH_TEMPLATES = [
  { label: '分数', latex: String.raw`\frac{a}{b}` },
  { label: '上下标', latex: 'x_{i}^{2}' },
  { label: '根号', latex: String.raw`\sqrt{x}` },
  { label: '求和', latex: String.raw`\sum_{i=1}^{n} i` },
  { label: '积分', latex: String.raw`\int_{a}^{b} f(x)\,dx` },
  { label: '矩阵', latex: String.raw`\begin{pmatrix} a & b \\ c & d \end{pmatrix}` },
] as const;

/**
 * The double dollar has to come before the single one, or `$$x$$` would lose just one sign at each
 * end.
 */
const DELIMITERS = [
  ['$$', '$$'],
  ['\\[', '\\]'],
  ['\\(', '\\)'],
  ['$', '$'],
] as const;

/** Formulas are mostly copied together with the signs around them. */
export function stripMathDelimiters(draft: string): string {
  const text = draft.trim();
  // `$$` alone is no longer than two single signs, so it stays whole.
  const pair = DELIMITERS.find(
    ([open, close]) =>
      text.length > open.length + close.length && text.startsWith(open) && text.endsWith(close),
  );
  return pair ? text.slice(pair[0].length, -pair[1].length).trim() : text;
}

export function appendTemplate(draft: string, latex: string): string {
  return `${stripMathDelimiters(draft)} ${latex}`.trimStart();
}
