import { InlineMathScanner } from './inlineMath';

interface LinePiece {
  /** In a `verbatim` one nothing is looked for: it is a code span or a wiki link, with its delimiters. */
  readonly kind: 'text' | 'verbatim' | 'formula';
  /** Of a formula, its LaTeX. */
  readonly text: string;
  /** As it stands in the line. */
  readonly source: string;
}

/** Cuts the formulas out of pasted text. */
export function splitLine(line: string): LinePiece[] {
  const formulas = new InlineMathScanner(line);
  const starts = /`+|\[\[[^[\]\n]+\]\]|\$|\\\(/g;
  const pieces: LinePiece[] = [];
  let done = 0;
  for (let match = starts.exec(line); match; match = starts.exec(line)) {
    const { index, 0: opener } = match;
    const formula = formulas.scan(index);
    const end = formula?.end ?? findVerbatimEnd(line, index, opener);
    if (end === undefined) continue;
    const source = line.slice(index, end);
    pieces.push(
      asText(line.slice(done, index)),
      formula ? { kind: 'formula', text: formula.latex, source } : { kind: 'verbatim', text: source, source },
    );
    done = end;
    starts.lastIndex = end;
  }
  pieces.push(asText(line.slice(done)));
  return pieces.filter(({ text }) => text !== '');
}

function asText(text: string): LinePiece {
  return { kind: 'text', text, source: text };
}

function findVerbatimEnd(line: string, start: number, opener: string): number | undefined {
  if (opener.startsWith('[[')) return start + opener.length;
  if (!opener.startsWith('`')) return undefined;
  const closer = new RegExp(`(?<!\`)\`{${opener.length}}(?!\`)`, 'g');
  closer.lastIndex = start + opener.length;
  return closer.test(line) ? closer.lastIndex : undefined;
}
