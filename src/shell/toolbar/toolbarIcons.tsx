/*
 * Builds the toolbar's icons from shapes given by coordinates. In each `polygon` the second list
 * has one number for each point, in the same order, so both lists must grow or shrink together.
 */
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle, polygon, roundRect } from '../../icons/shapes';

/**
 * Both panels run from y = 4 to 20 and leave a gap between x = 8.6 and 10. The larger corner
 * numbers lie on the outside.
 */
export const SidebarIcon = createAppIcon(
  'SidebarIcon',
  glyph(
    [
      polygon(
        [
          [10, 4],
          [21, 4],
          [21, 20],
          [10, 20],
        ],
        [0.6, 3.4, 3.4, 0.6],
      ),
    ],
    [
      polygon(
        [
          [3, 4],
          [8.6, 4],
          [8.6, 20],
          [3, 20],
        ],
        [3.4, 0.6, 0.6, 3.4],
      ),
    ],
  ),
);

export const JotIcon = createAppIcon(
  'JotIcon',
  glyph(
    [
      polygon(
        [
          [15.7, 2.6],
          [21.4, 8.3],
          [9.4, 20.3],
          [3, 21],
          [3.7, 14.6],
        ],
        [1.9, 1.9, 0.8, 1, 0.8],
      ),
    ],
    [roundRect(13.4, 18.9, 8, 2.2, 1.1)],
  ),
);

/**
 * Two circles around the same centre, whose radii differ by 2.1.
 */
export const UndoneIcon = createAppIcon('UndoneIcon', glyph([circle(12, 12, 9.5), circle(12, 12, 7.4)]));
