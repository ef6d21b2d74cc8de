import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle, roundRect } from '../../icons/shapes';

/** Headings, two of them below the first. */
export const NavigatorIcon = createAppIcon(
  'NavigatorIcon',
  glyph([
    circle(4.6, 6, 1.6),
    roundRect(8, 5, 13, 2, 1),
    circle(8.6, 12, 1.6),
    roundRect(12, 11, 9, 2, 1),
    circle(8.6, 18, 1.6),
    roundRect(12, 17, 9, 2, 1),
  ]),
);
