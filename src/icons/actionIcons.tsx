import { createAppIcon, glyph } from './createAppIcon';
import { polygon, roundRect, stroke } from './shapes';

export const PauseIcon = createAppIcon(
  'PauseIcon',
  glyph([roundRect(6.4, 5, 3.8, 14, 1.4), roundRect(13.8, 5, 3.8, 14, 1.4)]),
);

export const PlayIcon = createAppIcon(
  'PlayIcon',
  glyph([
    polygon(
      [
        [7.4, 4.2],
        [20, 12],
        [7.4, 19.8],
      ],
      1.6,
    ),
  ]),
);

export const CheckIcon = createAppIcon(
  'CheckIcon',
  glyph([
    stroke(
      [
        [5.4, 12.6],
        [10, 17.2],
        [18.8, 7.2],
      ],
      2,
    ),
  ]),
);
