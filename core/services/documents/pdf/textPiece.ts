/** Characters that take a whole square and need no space between them. */
export const CJK = /[\u2e80-\u9fff\uf900-\ufaff\uff00-\uffef]/;

/** Text that was drawn in one go, and its place in what the file tells of its structure. */
export interface Part {
  readonly order: number;
  /** That of its paragraph, heading or item. */
  readonly block: number;
  /** That of the item itself, which can hold further lists; 0 outside of lists. */
  readonly item: number;
  readonly isLabel: boolean;
}

/** Text with its place on the page, where y grows upwards. */
export interface TextPiece {
  readonly str: string;
  /** The last three are the vertical scale, x and y. */
  readonly transform: readonly number[];
  readonly width?: number;
  readonly height?: number;
  readonly hasEOL?: boolean;
  readonly fontName?: string;
  /** In a font of one width. */
  readonly isFixed?: boolean;
  /** The direction of its writing. */
  readonly dir?: string;
  readonly part?: Part;
  /** Whether a paragraph, a heading or an item begins with it. */
  readonly startsBlock?: boolean;
  /** Whether it was drawn in one go with the text before it. */
  readonly goesOn?: boolean;
}

export interface Place {
  readonly x: number;
  readonly y: number;
  readonly endX: number;
  readonly height: number;
}

export function isWritten({ str }: TextPiece): boolean {
  return str.trim() !== '';
}

export function placeOf({ transform: [, , , scale = 0, x = 0, y = 0], width = 0, height }: TextPiece): Place {
  return { x, y, endX: x + width, height: Math.abs(height || scale) || 1 };
}
