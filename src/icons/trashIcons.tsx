/*
 * Draws the bin icons from a shared lid and can, plus an outlined restore arrow. The lid is the
 * faint layer, and marks inside the can become openings.
 */
import { filled, outlined } from './createAppIcon';
import { polygon, roundRect, stroke } from './shapes';

const LID = [roundRect(8.6, 1.9, 6.8, 4, 1.6), roundRect(3.4, 4.4, 17.2, 2.6, 1.3)];
/**
 * The radii go clockwise, so the narrower bottom gets the 3s.
 */
const CAN = polygon(
  [
    [4.9, 8.2],
    [19.1, 8.2],
    [18.1, 21.8],
    [5.9, 21.8],
  ],
  [0.6, 0.6, 3, 3],
);

export const TrashIcon = filled(
  'TrashIcon',
  [CAN, roundRect(9.1, 11.4, 1.8, 6.6, 0.9), roundRect(13.1, 11.4, 1.8, 6.6, 0.9)],
  LID,
);

export const DeleteForeverIcon = filled(
  'DeleteForeverIcon',
  [
    CAN,
    stroke(1.8, [9.6, 12.4], [12, 14.8], [14.4, 12.4]),
    stroke(1.8, [9.6, 17.6], [12, 15.2], [14.4, 17.6]),
  ],
  LID,
);

/** An arrow that turns back. */
export const RestoreIcon = outlined('RestoreIcon', 'M4.6 4.4V9.2H9.4M5 9A8 8 0 1 1 4.1 13.4', 2.1);
