/*
 * Draws the widget icons from a few shapes in a shared coordinate space, about 24 units wide. Most
 * hand `filled` a name and one or two lists of paths, so that parts of a picture can be told
 * apart. The grid and the star are computed by the functions at the end, which run while the
 * module loads. These must stay function declarations: as constants they would not exist yet when
 * the icons above call them.
 */
import { createAppIcon, filled, glyph } from './createAppIcon';
import { circle, type Point, polygon, roundRect, stroke } from './shapes';

export const WidgetIcon = filled(
  'WidgetIcon',
  [roundRect(3, 3, 8.2, 8.2, 2.4), roundRect(3, 12.8, 8.2, 8.2, 2.4), roundRect(12.8, 12.8, 8.2, 8.2, 2.4)],
  [circle(16.9, 7.1, 4.1)],
);

export const CardsIcon = filled(
  'CardsIcon',
  [roundRect(2.5, 8, 15, 12.5, 3), roundRect(5.8, 11.7, 8.4, 1.8, 0.9), roundRect(5.8, 15.2, 5.2, 1.8, 0.9)],
  ['M9.2 3.5H18.5A3 3 0 0 1 21.5 6.5V13.2A3 3 0 0 1 18.8 16.2V9.7A3 3 0 0 0 15.8 6.7H6.2A3 3 0 0 1 9.2 3.5Z'],
);

/**
 * The columns are 5 wide with gaps of 1.5 and hang from the same top, 3.5. `ChartIcon` has the
 * same columns, but they stand on a common bottom: 11.5 + 9, 3.5 + 17 and 7.5 + 13 all give 20.5.
 */
export const BoardIcon = filled(
  'BoardIcon',
  [roundRect(3, 3.5, 5, 17, 1.8), roundRect(16, 3.5, 5, 13, 1.8)],
  [roundRect(9.5, 3.5, 5, 9, 1.8)],
);

export const BookIcon = filled(
  'BookIcon',
  [
    'M4.4 4.2C7 4.1 9.4 4.8 11.3 6.2V20.2C9.3 18.9 7 18.3 4.4 18.4A1.9 1.9 0 0 1 2.5 16.5V6.1A1.9 1.9 0 0 1 4.4 4.2Z',
  ],
  [
    'M19.6 4.2C17 4.1 14.6 4.8 12.7 6.2V20.2C14.7 18.9 17 18.3 19.6 18.4A1.9 1.9 0 0 0 21.5 16.5V6.1A1.9 1.9 0 0 0 19.6 4.2Z',
  ],
);

export const HabitIcon = createAppIcon('HabitIcon', habitGrid());

export const HourglassIcon = filled(
  'HourglassIcon',
  [
    roundRect(4.8, 2.4, 14.4, 2.6, 1.3),
    roundRect(4.8, 19, 14.4, 2.6, 1.3),
    'M12 13.4C14.1 14.4 16 15.8 16.3 17.8H7.7C8 15.8 9.9 14.4 12 13.4Z',
  ],
  [
    'M6.4 6.2H17.6C17.6 9 15.9 10.6 13.6 12C15.9 13.4 17.6 15 17.6 17.8H6.4C6.4 15 8.1 13.4 10.4 12C8.1 10.6 6.4 9 6.4 6.2Z',
  ],
);

export const DropIcon = filled(
  'DropIcon',
  ['M4.9 14.2H19.1A7.1 7.1 0 0 1 4.9 14.2Z'],
  ['M10.9 3Q12 1.8 13.1 3C16.2 6.4 18.7 9.9 19.1 13H4.9C5.3 9.9 7.8 6.4 10.9 3Z'],
);

export const ChartIcon = filled(
  'ChartIcon',
  [roundRect(3, 11.5, 5, 9, 1.8), roundRect(9.5, 3.5, 5, 17, 1.8)],
  [roundRect(16, 7.5, 5, 13, 1.8)],
);

/**
 * Each bar is 2.4 high and starts 1.2 above the centre of its dot, as 4.8 does for 6, so that both
 * share a middle line.
 */
export const ListIcon = filled(
  'ListIcon',
  [circle(4.8, 6, 1.9), circle(4.8, 12, 1.9), circle(4.8, 18, 1.9)],
  [roundRect(9, 4.8, 12, 2.4, 1.2), roundRect(9, 10.8, 12, 2.4, 1.2), roundRect(9, 16.8, 12, 2.4, 1.2)],
);

export const TargetIcon = filled(
  'TargetIcon',
  [circle(12, 12, 3.6)],
  [circle(12, 12, 9.5), circle(12, 12, 6.2)],
);

/**
 * The hand starts at the centre of the dial, so moving the circle means moving the stroke too.
 */
export const TimerIcon = filled('TimerIcon', [
  roundRect(9, 1.8, 6, 2.4, 1.2),
  circle(12, 13.4, 8.4),
  stroke(2, [12, 13.4], [12, 9]),
]);

export const StarIcon = filled('StarIcon', [polygon(starCorners(), starRadii())]);

export const HeartIcon = filled('HeartIcon', [
  'M12 6C13 4.5 14.7 3.6 16.5 3.6C19.4 3.6 21.6 5.9 21.6 8.8C21.6 13.4 17.4 17.2 13.2 20.3A2 2 0 0 1 10.8 20.3C6.6 17.2 2.4 13.4 2.4 8.8C2.4 5.9 4.6 3.6 7.5 3.6C9.3 3.6 11 4.5 12 6Z',
]);

/**
 * The half circle cut into the body runs from 11.4 to 17.2. The clasp, from 12.7 to 15.9, lies in
 * its middle with 1.3 free above and below.
 */
export const WalletIcon = filled(
  'WalletIcon',
  [
    'M2.5 7.8H18A3 3 0 0 1 21 10.8V11.4H16.8A2.9 2.9 0 0 0 16.8 17.2H21V17.6A3 3 0 0 1 18 20.6H5.5A3 3 0 0 1 2.5 17.6Z',
    roundRect(15.2, 12.7, 6.6, 3.2, 1.6),
  ],
  ['M5.3 3.4H15.2A2.6 2.6 0 0 1 17.8 6V6.5H2.6V6.1A2.7 2.7 0 0 1 5.3 3.4Z'],
);

export const FitnessIcon = filled(
  'FitnessIcon',
  [roundRect(5, 5.4, 3.6, 13.2, 1.6), roundRect(15.4, 5.4, 3.6, 13.2, 1.6)],
  [
    roundRect(1.6, 8.4, 2.6, 7.2, 1.2),
    roundRect(19.8, 8.4, 2.6, 7.2, 1.2),
    roundRect(9.4, 10.7, 5.2, 2.6, 0.4),
  ],
);

export const LeafIcon = filled(
  'LeafIcon',
  [
    'M20.2 3.2C20.9 3.2 21.3 3.6 21.2 4.3C21 14.4 16 18.6 10.6 18.2C6.9 17.9 4.9 15.4 5 12.3C5.2 6.6 11.6 3.3 20.2 3.2Z',
  ],
  [stroke(2, [3.4, 21], [5.4, 17.8])],
);

export const MoodIcon = filled('MoodIcon', [
  circle(12, 12, 9.5),
  circle(8.7, 9.6, 1.4),
  circle(15.3, 9.6, 1.4),
  'M7.9 13.6A1 1 0 0 1 8.9 13.3C11 14 13 14 15.1 13.3A1 1 0 0 1 16.1 13.6A1 1 0 0 1 16.3 14.6C15.5 16.5 13.9 17.6 12 17.6C10.1 17.6 8.5 16.5 7.7 14.6A1 1 0 0 1 7.9 13.6Z',
]);

/**
 * The radii belong to the corners in the same order: 1.4 rounds the notch at (12, 16.6).
 */
export const BookmarkIcon = filled('BookmarkIcon', [
  polygon(
    [
      [5, 2.6],
      [19, 2.6],
      [19, 21.8],
      [12, 16.6],
      [5, 21.8],
    ],
    [3, 3, 0.9, 1.4, 0.9],
  ),
]);

export const CodeIcon = filled(
  'CodeIcon',
  [stroke(2, [9.6, 8.6], [6.4, 12], [9.6, 15.4]), stroke(2, [14.4, 8.6], [17.6, 12], [14.4, 15.4])],
  [roundRect(2.5, 3.5, 19, 17, 4.2)],
);

function habitGrid() {
  // Cells count row by row from 0 to 8. The soft ones, 1, 5 and 6, fall once in each row and
  // column. A step of 6.4 leaves a gap of 1.2 between cells of 5.2, and the last one ends at 3 +
  // 12.8 + 5.2 = 21.
  const cells = [0, 1, 2].flatMap((row) =>
    [0, 1, 2].map((column) => ({
      isSoft: [1, 5, 6].includes(row * 3 + column),
      path: roundRect(3 + column * 6.4, 3 + row * 6.4, 5.2, 5.2, 1.6),
    })),
  );
  const pathsOf = (isSoft: boolean) =>
    cells.filter((cell) => cell.isSoft === isSoft).map((cell) => cell.path);
  return glyph(pathsOf(false), pathsOf(true));
}

function starCorners(): Point[] {
  return Array.from({ length: 10 }, (_, index) => {
    // Even corners are the tips, odd ones the notches between them. `starRadii` relies on the same
    // order and the same count of ten.
    const radius = index % 2 === 0 ? 10.8 : 5.4;
    const turn = (index / 10) * 2 * Math.PI;
    // Subtracting the cosine starts at the top, as y grows downwards: corner 0 is (12, 1.9), and
    // corner 5, a notch, is (12, 18.1).
    return [12 + radius * Math.sin(turn), 12.7 - radius * Math.cos(turn)] as const;
  });
}

function starRadii(): number[] {
  return Array.from({ length: 10 }, (_, index) => (index % 2 === 0 ? 1.1 : 0.8));
}
