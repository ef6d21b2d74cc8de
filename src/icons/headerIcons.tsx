/*
 * Draws header icons from computed outlines. Strokes that meet or cross, such as the export
 * arrow's shaft and head, get paths of their own, because one even-odd path would open a hole
 * where they overlap.
 */
import { createAppIcon, filled } from './createAppIcon';
import { polygon, roundRect, stroke } from './shapes';

/**
 * The label ends at 13 + 7.5 = 20.5, level with the body's lower edge, so the opening reaches the
 * bottom.
 */
export const SaveIcon = filled(
  'SaveIcon',
  [
    polygon(
      [
        [3.5, 3.5],
        [16.6, 3.5],
        [20.5, 7.4],
        [20.5, 20.5],
        [3.5, 20.5],
      ],
      3,
    ),
    roundRect(7.5, 13, 9, 7.5, 1.2),
  ],
  [],
);

/** Two corners that move apart. */
export const ExpandIcon = createAppIcon(
  'ExpandIcon',
  <>
    <path d={stroke(1.9, [13.6, 4.6], [19.4, 4.6], [19.4, 10.4])} />
    <path d={stroke(1.9, [10.4, 19.4], [4.6, 19.4], [4.6, 13.6])} />
  </>,
);

export const ChevronUpIcon = filled('ChevronUpIcon', [stroke(1.9, [6.8, 14.4], [12, 9.2], [17.2, 14.4])]);

/** An arrow that leaves a tray. */
export const ExportIcon = createAppIcon(
  'ExportIcon',
  <>
    <path d={stroke(1.9, [12, 15], [12, 4])} />
    <path d={stroke(1.9, [7.4, 8.2], [12, 3.6], [16.6, 8.2])} />
    <path d={stroke(1.9, [4.2, 14], [4.2, 20], [19.8, 20], [19.8, 14])} />
  </>,
);
