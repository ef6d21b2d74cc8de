/*
 * Draws a rocket and a die as filled shapes, with window and pips cut out as openings.
 */
import { filled } from './createAppIcon';
import { circle, roundRect } from './shapes';

export const RocketIcon = filled(
  'RocketIcon',
  [
    'M12 1.8C15.7 4.4 17 7.8 17 11.4L15.8 16.2H8.2L7 11.4C7 7.8 8.3 4.4 12 1.8Z',
    circle(12, 9.4, 1.9),
    roundRect(10.8, 17.8, 2.4, 4.2, 1.2),
  ],
  ['M6 13L3.4 16.8V20.4L7.4 17.8Z', 'M18 13L20.6 16.8V20.4L16.6 17.8Z'],
);

/**
 * Pairing 8 and 16 gives the four corner pips; the centre makes five.
 */
export const DiceIcon = filled('DiceIcon', [
  roundRect(3, 3, 18, 18, 4.8),
  ...[8, 16].flatMap((x) => [8, 16].map((y) => circle(x, y, 1.5))),
  circle(12, 12, 1.5),
]);
