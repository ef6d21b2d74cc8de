import { createAppIcon, glyph } from './createAppIcon';
import { polygon, roundRect, stroke } from './shapes';

export const SaveIcon = createAppIcon(
  'SaveIcon',
  glyph(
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
  ),
);

/** Two corners that move apart. */
export const ExpandIcon = createAppIcon(
  'ExpandIcon',
  <>
    <path
      d={stroke(
        [
          [13.6, 4.6],
          [19.4, 4.6],
          [19.4, 10.4],
        ],
        1.9,
      )}
    />
    <path
      d={stroke(
        [
          [10.4, 19.4],
          [4.6, 19.4],
          [4.6, 13.6],
        ],
        1.9,
      )}
    />
  </>,
);

export const ChevronUpIcon = createAppIcon(
  'ChevronUpIcon',
  glyph([
    stroke(
      [
        [6.8, 14.4],
        [12, 9.2],
        [17.2, 14.4],
      ],
      1.9,
    ),
  ]),
);

/** An arrow that leaves a tray. */
export const ExportIcon = createAppIcon(
  'ExportIcon',
  <>
    <path
      d={stroke(
        [
          [12, 15],
          [12, 4],
        ],
        1.9,
      )}
    />
    <path
      d={stroke(
        [
          [7.4, 8.2],
          [12, 3.6],
          [16.6, 8.2],
        ],
        1.9,
      )}
    />
    <path
      d={stroke(
        [
          [4.2, 14],
          [4.2, 20],
          [19.8, 20],
          [19.8, 14],
        ],
        1.9,
      )}
    />
  </>,
);
