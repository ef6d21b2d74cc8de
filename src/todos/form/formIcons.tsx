/*
 * Makes two icons for the app's icon set, one from a rounded bar and a circle, the other from a
 * single path.
 */
import { createAppIcon, glyph, outlined } from '../../icons/createAppIcon';
import { circle, roundRect } from '../../icons/shapes';

export const UrgentIcon = createAppIcon(
  'UrgentIcon',
  glyph([roundRect(10.3, 3.4, 3.4, 11.6, 1.7), circle(12, 18.8, 1.9)]),
);

/** Two arrows that chase each other. */
export const RepeatIcon = outlined(
  'RepeatIcon',
  'M4.5 11.5V10.5A3.5 3.5 0 0 1 8 7H19M16 4L19 7L16 10M19.5 12.5V13.5A3.5 3.5 0 0 1 16 17H5M8 14L5 17L8 20',
  2,
);
