const TEXT_FONT_STACK = 'Helvetica, Arial, "PingFang SC", "Microsoft YaHei", sans-serif';
export const LINE_HEIGHT = 1.25;

interface TextMetrics {
  readonly width: number;
  readonly height: number;
  readonly lines: number;
}

/** Null where there is nothing to draw on. */
let context: CanvasRenderingContext2D | null | undefined;
let contextFontSize: number | undefined;

/** The width of one line: measured in a page, estimated elsewhere. */
export function measureTextWidth(text: string | null | undefined, fontSize = 16): number {
  if (context === undefined) {
    context = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d');
  }
  if (!context) return estimateWidth(text ?? '', fontSize);

  // Wrapping measures once for each character, and setting a font costs more than measuring.
  if (fontSize !== contextFontSize) context.font = `${fontSize}px ${TEXT_FONT_STACK}`;
  contextFontSize = fontSize;
  return context.measureText(text ?? '').width;
}

export function measureText(text: string | null | undefined, fontSize = 16): TextMetrics {
  const lines = (text ?? '').split('\n');
  const widest = lines.reduce((most, line) => Math.max(most, measureTextWidth(line, fontSize)), 0);
  return {
    width: Math.ceil(widest) + 2,
    height: Math.ceil(lines.length * fontSize * LINE_HEIGHT),
    lines: lines.length,
  };
}

function estimateWidth(text: string, fontSize: number): number {
  let width = 0;
  for (const character of text) width += estimateEm(character) * fontSize;
  return width;
}

function estimateEm(character: string): number {
  if (/\s/.test(character)) return 0.33;
  if (character.charCodeAt(0) > 255) return 1;
  if ('MW@#%&'.includes(character)) return 0.82;
  return "ilI1.,'`".includes(character) ? 0.3 : 0.56;
}
