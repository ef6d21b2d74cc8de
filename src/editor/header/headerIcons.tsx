/*
 * Builds header icons once, when the module loads, from lists of points that shape helpers turn
 * into paths. Smaller y values lie higher, as usual in SVG.
 */
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { polygon, roundRect, stroke } from '../../icons/shapes';

export const SaveIcon = createAppIcon(
  'SaveIcon',
  glyph(
    [
      polygon(
        [
          [3.5, 3.5],
          [16.6, 3.5],
          [20.5, 7.4],
          [20.5, 20.5],
          [3.5, 20.5],
        ],
        3,
      ),
      roundRect(7.5, 13, 9, 7.5, 1.2),
    ],
    [],
  ),
);

/** Two corners that move apart. */
export const ExpandIcon = createAppIcon(
  'ExpandIcon',
  <>
    <path
      d={stroke(
        [
          [13.6, 4.6],
          [19.4, 4.6],
          [19.4, 10.4],
        ],
        1.9,
      )}
    />
    <path
      d={stroke(
        [
          [10.4, 19.4],
          [4.6, 19.4],
          [4.6, 13.6],
        ],
        1.9,
      )}
    />
  </>,
);

/**
 * The tip at x 12 lies midway between 6.8 and 17.2, and both arms rise by 5.2 over a width of 5.2,
 * so they meet at a right angle.
 */
export const ChevronUpIcon = createAppIcon(
  'ChevronUpIcon',
  glyph([
    stroke(
      [
        [6.8, 14.4],
        [12, 9.2],
        [17.2, 14.4],
      ],
      1.9,
    ),
  ]),
);
