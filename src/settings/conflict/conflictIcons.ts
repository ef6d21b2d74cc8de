/*
 * Defines two icons built on rounded rectangles: one above a line, and two stacked.
 */
import { outlined } from '../../icons/createAppIcon';
import { roundRect } from '../../icons/shapes';

export const LocalIcon = outlined('LocalIcon', `${roundRect(4.5, 5, 15, 10.5, 2)}M2.5 19H21.5`);

export const CompareIcon = outlined(
  'CompareIcon',
  `${roundRect(4, 4, 16, 6, 2)}${roundRect(4, 14, 16, 6, 2)}`,
);
