import { placeOf, type TextPiece } from './textPiece';
import { turnPoint } from './turnPage';

/** What the extractor tells of a field; it has other annotations too. */
export interface FormField {
  readonly subtype?: string;
  readonly fieldType?: string;
  readonly fieldValue?: unknown;
  /** Left, bottom, right and top. */
  readonly rect: readonly number[];
  readonly hidden?: boolean;
  readonly password?: boolean;
  readonly options?: readonly { readonly exportValue: string; readonly displayValue: string }[];
}

/** What was filled into a form is no part of the page's text. Each answer goes behind the text before its field. */
export function withAnswers(
  pieces: readonly TextPiece[],
  fields: readonly FormField[],
  degrees: number,
): readonly TextPiece[] {
  const all = [...pieces];
  for (const field of fields) {
    const str = readAnswer(field);
    if (str) insert(all, str, field.rect, degrees);
  }
  return all;
}

function readAnswer({ subtype, fieldType = '', fieldValue, hidden, password, options }: FormField): string {
  if (subtype !== 'Widget' || !['Tx', 'Ch'].includes(fieldType) || hidden || password) return '';
  const show = (value: unknown) =>
    options?.find(({ exportValue }) => exportValue === value)?.displayValue ?? value;
  const values = [fieldValue].flat().map(show);
  return values
    .filter((value) => typeof value === 'string')
    .join(', ')
    .trim();
}

function insert(pieces: TextPiece[], str: string, rect: readonly number[], degrees: number): void {
  const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = rect;
  const corners = [turnPoint([x1, y1], degrees), turnPoint([x2, y2], degrees)];
  const [left = 0, right = 0] = corners.map(([x]) => x).sort((a, b) => a - b);
  const [bottom = 0, top = 0] = corners.map(([, y]) => y).sort((a, b) => a - b);

  // Labels often stand a little lower than the box beside them.
  const isBeside = ({ y, height }: { readonly y: number; readonly height: number }) =>
    y <= top && y + height / 2 >= bottom;
  const before = pieces.findLastIndex((piece) => {
    const place = placeOf(piece);
    return Boolean(piece.str.trim()) && (place.y > top || (isBeside(place) && place.x < left));
  });
  const label = pieces[before];
  const place = label && placeOf(label);
  const isOnLine = place !== undefined && isBeside(place);
  const height = Math.min(top - bottom, place?.height ?? 10);
  const y = isOnLine ? place.y : (top + bottom - height) / 2;
  const width = Math.min(right - left, (str.length * height) / 2);
  const hasEOL = !isOnLine || label?.hasEOL;
  if (isOnLine && label) pieces[before] = { ...label, hasEOL: false };
  pieces.splice(before + 1, 0, {
    str: ` ${str} `,
    transform: [height, 0, 0, height, left, y],
    width,
    height,
    hasEOL,
  });
}
