/*
 * Draws pause, play and check as filled shapes; the tick stands alone, so its stroke outline is
 * itself what shows.
 */
import { filled } from './createAppIcon';
import { polygon, roundRect, stroke } from './shapes';

export const PauseIcon = filled('PauseIcon', [
  roundRect(6.4, 5, 3.8, 14, 1.4),
  roundRect(13.8, 5, 3.8, 14, 1.4),
]);

export const PlayIcon = filled('PlayIcon', [
  polygon(
    [
      [7.4, 4.2],
      [20, 12],
      [7.4, 19.8],
    ],
    1.6,
  ),
]);

export const CheckIcon = filled('CheckIcon', [stroke(2, [5.4, 12.6], [10, 17.2], [18.8, 7.2])]);
