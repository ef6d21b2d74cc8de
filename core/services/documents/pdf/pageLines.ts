/** Text with its place on the page, where y grows upwards. */
export interface TextPiece {
  readonly str: string;
  /** The last three are the vertical scale, x and y. */
  readonly transform: readonly number[];
  readonly width?: number;
  readonly height?: number;
  readonly hasEOL?: boolean;
}

export interface Line {
  readonly x: number;
  readonly y: number;
  height: number;
  endX: number;
  text: string;
}

/** Puts the pieces of a page together by their baselines. */
export function pageLines(pieces: readonly TextPiece[]): Line[] {
  const lines: Line[] = [];
  let line: Line | undefined;
  for (const piece of pieces) {
    const [scale = 0, x = 0, y = 0] = piece.transform.slice(3);
    const height = Math.abs(piece.height || scale) || 1;
    if (!line || Math.abs(line.y - y) > height / 2) {
      line = { x, y, height, endX: x, text: '' };
      lines.push(line);
    }
    if (piece.str && x - line.endX > height / 4) line.text += ' ';
    line.text += normalizeRadicals(piece.str);
    line.endX = x + (piece.width ?? 0);
    line.height = Math.max(line.height, height);
    if (piece.hasEOL) line = undefined;
  }
  return lines
    .map((each) => ({ ...each, text: each.text.replace(/\s+/g, ' ').trim() }))
    .filter(({ text }) => text);
}

/** Some fonts give a radical for the ideograph that looks the same, and no search would find it. */
function normalizeRadicals(text: string): string {
  return text.replace(/[\u2e80-\u2fdf]/g, (radical) => radical.normalize('NFKC'));
}
