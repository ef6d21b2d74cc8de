import { filled } from './createAppIcon';
import { circle, roundRect, stroke } from './shapes';

export const OpenTodoIcon = filled('OpenTodoIcon', [circle(12, 12, 9.3), circle(12, 12, 7.6)]);

export const DoneTodoIcon = filled('DoneTodoIcon', [
  circle(12, 12, 9.3),
  stroke(1.9, [7.9, 12.3], [10.8, 15.2], [16.2, 9.2]),
]);

/** A leaf of a calendar with one day marked: a todo that waits for its day. */
export const EventIcon = filled(
  'EventIcon',
  [roundRect(3.6, 5, 16.8, 15.6, 3.4), roundRect(5.3, 9.6, 13.4, 9.3, 1.8), roundRect(12.6, 13, 4, 4, 1.1)],
  [roundRect(7.2, 2.6, 1.9, 3, 0.9), roundRect(14.9, 2.6, 1.9, 3, 0.9)],
);
