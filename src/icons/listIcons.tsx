/*
 * Draws icons for lists, mixing three ways: filled glyphs with a fainter second layer, plain
 * outlines, and hand-assembled content where one icon needs both strokes and glyphs.
 */
import { createAppIcon, filled, glyph, outlined } from './createAppIcon';
import { circle, roundRect, stroke } from './shapes';

export const MoreIcon = filled('MoreIcon', [
  circle(5.4, 12, 1.9),
  circle(12, 12, 1.9),
  circle(18.6, 12, 1.9),
]);

/**
 * Two half circles of radius 6.6 around (10.6, 10.6) form the lens, and the handle starts just
 * outside it.
 */
export const SearchIcon = createAppIcon(
  'SearchIcon',
  <path
    d="M10.6 17.2A6.6 6.6 0 1 1 10.6 4A6.6 6.6 0 0 1 10.6 17.2ZM15.5 15.5L20 20"
    fill="none"
    stroke="currentColor"
    strokeWidth={2}
    strokeLinecap="round"
  />,
);

/** Two rows, the first of them ticked. */
export const MultiSelectIcon = createAppIcon(
  'MultiSelectIcon',
  <>
    <path d={stroke(2, [3.4, 7], [5.6, 9.2], [9.4, 5])} />
    {glyph(
      [roundRect(12.4, 6, 8.6, 2, 1)],
      [roundRect(3.6, 14.6, 5, 5, 1.6), roundRect(12.4, 16.1, 8.6, 2, 1)],
    )}
  </>,
);

/**
 * The sheets overlap between 8.4 and 15.6 across, but lie in separate layers, so the front one
 * covers the back.
 */
export const CopyIcon = filled(
  'CopyIcon',
  [roundRect(8.4, 8.4, 12.2, 12.6, 2.8)],
  [roundRect(3.4, 3, 12.2, 12.6, 2.8)],
);

/** An arrow up beside an arrow down. */
export const SortIcon = outlined(
  'SortIcon',
  'M8 18.5V5.5M4.6 8.9L8 5.5L11.4 8.9M16 5.5V18.5M12.6 15.1L16 18.5L19.4 15.1',
  2,
);

/** A pencil. */
export const EditIcon = filled(
  'EditIcon',
  ['M13.2 6.4L17.6 10.8L8.9 19.5L3.6 20.4L4.5 15.1Z'],
  ['M14.4 5.2L15.7 3.9A2 2 0 0 1 18.5 3.9L20.1 5.5A2 2 0 0 1 20.1 8.3L18.8 9.6Z'],
);
