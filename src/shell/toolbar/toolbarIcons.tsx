import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle, polygon, roundRect } from '../../icons/shapes';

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

export const UndoneIcon = createAppIcon('UndoneIcon', glyph([circle(12, 12, 9.5), circle(12, 12, 7.4)]));

export const RocketIcon = createAppIcon(
  'RocketIcon',
  glyph(
    [
      'M12 1.8C15.7 4.4 17 7.8 17 11.4L15.8 16.2H8.2L7 11.4C7 7.8 8.3 4.4 12 1.8Z',
      circle(12, 9.4, 1.9),
      roundRect(10.8, 17.8, 2.4, 4.2, 1.2),
    ],
    ['M6 13L3.4 16.8V20.4L7.4 17.8Z', 'M18 13L20.6 16.8V20.4L16.6 17.8Z'],
  ),
);

export const DiceIcon = createAppIcon(
  'DiceIcon',
  glyph([
    roundRect(3, 3, 18, 18, 4.8),
    ...[8, 16].flatMap((x) => [8, 16].map((y) => circle(x, y, 1.5))),
    circle(12, 12, 1.5),
  ]),
);
