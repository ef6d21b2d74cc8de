import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { roundRect } from '../../icons/shapes';

/** Three lines, each shorter than the one above. */
export const FilterIcon = createAppIcon(
  'FilterIcon',
  glyph([roundRect(3.6, 5.8, 16.8, 2, 1), roundRect(6.6, 11, 10.8, 2, 1), roundRect(9.6, 16.2, 4.8, 2, 1)]),
);
