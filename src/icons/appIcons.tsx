/*
 * Builds pictograms from path strings, some written by hand and some computed by the shape
 * helpers, sparkle and gear. Each icon's main list is joined into one path filled by the even-odd
 * rule, so a shape inside another becomes an opening. The optional second list is a separate path
 * at half strength underneath, so overlaps between the two lists cut nothing. The icons are built
 * once, while the module loads.
 */
import { filled } from './createAppIcon';
import { circle, polygon, roundRect, stroke } from './shapes';

/**
 * The three radii follow the corners of the fold: the right angle at [14.4, 7.7] gets 1.4, the two
 * sharp ends 0.5.
 */
export const ZezarNoteIcon = filled(
  'ZezarNoteIcon',
  [
    'M7 2.5H13V6.4A2.6 2.6 0 0 0 15.6 9H20V18.5A3 3 0 0 1 17 21.5H7A3 3 0 0 1 4 18.5V5.5A3 3 0 0 1 7 2.5Z',
    roundRect(7.5, 12.1, 9, 1.8, 0.9),
    roundRect(7.5, 16, 5.6, 1.8, 0.9),
  ],
  [
    polygon(
      [
        [14.4, 2.3],
        [20.2, 7.7],
        [14.4, 7.7],
      ],
      [0.5, 0.5, 1.4],
    ),
  ],
);

export const ZezarTodoIcon = filled('ZezarTodoIcon', [
  roundRect(3, 3, 18, 18, 5.2),
  stroke(2, [7.8, 12.2], [10.8, 15.2], [16.3, 9.2]),
]);

/**
 * Radii run clockwise from the upper left, so the body is round at the bottom and the header at
 * the top. The header ends at y 9 and the body starts at 10.2, which leaves a gap of 1.2.
 */
export const ZezarCalendarIcon = filled(
  'ZezarCalendarIcon',
  [
    roundRect(6.9, 2.2, 2, 4.6, 1),
    roundRect(15.1, 2.2, 2, 4.6, 1),
    roundRect(3, 10.2, 18, 11.1, [0.4, 0.4, 3.6, 3.6]),
    roundRect(6.4, 14, 2.6, 2.6, 0.8),
    roundRect(10.7, 14, 2.6, 2.6, 0.8),
    roundRect(15, 14, 2.6, 2.6, 0.8),
  ],
  [roundRect(3, 4.2, 18, 4.8, [3.2, 3.2, 0.4, 0.4])],
);

export const ZezarTimelineIcon = filled(
  'ZezarTimelineIcon',
  [roundRect(2.5, 11.6, 14.5, 8.8, 3)],
  [roundRect(11.5, 3.6, 10, 6.4, 2.6)],
);

export const ZezarWhiteboardIcon = filled(
  'ZezarWhiteboardIcon',
  [
    'M6.5 3H17.5A3.5 3.5 0 0 1 21 6.5V13.8H16.8A3 3 0 0 0 13.8 16.8V21H6.5A3.5 3.5 0 0 1 3 17.5V6.5A3.5 3.5 0 0 1 6.5 3Z',
    circle(8.4, 9, 2.2),
    polygon(
      [
        [15.1, 6],
        [18.2, 11.2],
        [12, 11.2],
      ],
      0.7,
    ),
  ],
  [
    polygon(
      [
        [15.2, 15.2],
        [21.4, 15.2],
        [15.2, 21.4],
      ],
      [1.6, 0.5, 0.5],
    ),
  ],
);

/**
 * These calls run before the helper's declaration is reached. That works because function
 * declarations are hoisted; a const arrow function further down would throw on load.
 */
export const ZezarSparkleIcon = filled('ZezarSparkleIcon', [
  sparkle(10.2, 13.4, 8.4),
  sparkle(18.8, 5.2, 3.6),
]);

/**
 * Knob and socket share a centre: the lower left piece has a knob of radius 1.3 around (7.2,
 * 11.4), inside a socket of radius 2.4, so a gap of 1.1 stays open.
 */
export const ZezarPluginIcon = filled(
  'ZezarPluginIcon',
  [
    // Top left, open below for the knob of its neighbour.
    'M5.2 3H10.2A1.2 1.2 0 0 1 11.4 4.2V10.2A1.2 1.2 0 0 1 10.2 11.4H9.6A2.4 2.4 0 0 0 4.8 11.4H4.2A1.2 1.2 0 0 1 3 10.2V5.2A2.2 2.2 0 0 1 5.2 3Z',
    'M4.2 12.6H5.9V11.4A1.3 1.3 0 0 1 8.5 11.4V12.6H10.2A1.2 1.2 0 0 1 11.4 13.8V14.4A2.4 2.4 0 0 0 11.4 19.2V19.8A1.2 1.2 0 0 1 10.2 21H5.2A2.2 2.2 0 0 1 3 18.8V13.8A1.2 1.2 0 0 1 4.2 12.6Z',
    'M13.8 12.6H19.8A1.2 1.2 0 0 1 21 13.8V18.8A2.2 2.2 0 0 1 18.8 21H13.8A1.2 1.2 0 0 1 12.6 19.8V18.1H11.4A1.3 1.3 0 0 1 11.4 15.5H12.6V13.8A1.2 1.2 0 0 1 13.8 12.6Z',
  ],
  [roundRect(13.4, 2.2, 8.4, 8.4, 1.9)],
);

export const ZezarSettingsIcon = filled('ZezarSettingsIcon', [gear(), circle(12, 12, 3.2)]);

export const ZezarPinIcon = filled(
  'ZezarPinIcon',
  [roundRect(6.6, 2.4, 10.8, 2.8, 1.4), roundRect(4.8, 12.8, 14.4, 2.8, 1.4), roundRect(11, 16.6, 2, 5.4, 1)],
  [
    polygon(
      [
        [8.4, 6.2],
        [15.6, 6.2],
        [16.6, 11.8],
        [7.4, 11.8],
      ],
      0.5,
    ),
  ],
);

/**
 * The corners of the soft polygon repeat the circle centres, so a moved circle needs its corner
 * moved too.
 */
export const ZezarGraphIcon = filled(
  'ZezarGraphIcon',
  [circle(6, 6.6, 3.4), circle(18.2, 5.6, 2.6), circle(17.6, 17.6, 3.4), circle(5.6, 18.4, 2.6)],
  [
    polygon(
      [
        [6, 6.6],
        [18.2, 5.6],
        [17.6, 17.6],
        [5.6, 18.4],
      ],
      0,
    ),
  ],
);

export const ZezarTagIcon = filled('ZezarTagIcon', [
  polygon(
    [
      [2.8, 2.8],
      [12.6, 2.8],
      [22, 12.2],
      [12.2, 22],
      [2.8, 12.6],
    ],
    [2.8, 2.4, 2.6, 2.6, 2.4],
  ),
  circle(7.9, 7.9, 1.8),
]);

export const ZezarHomeIcon = filled(
  'ZezarHomeIcon',
  [
    'M10.2 3.1A2.9 2.9 0 0 1 13.8 3.1L19.9 8A2.9 2.9 0 0 1 21 10.3V18A3 3 0 0 1 18 21H15.9V16A2 2 0 0 0 13.9 14H10.1A2 2 0 0 0 8.1 16V21H6A3 3 0 0 1 3 18V10.3A2.9 2.9 0 0 1 4.1 8Z',
  ],
  [roundRect(9.4, 15.3, 5.2, 5.7, [0.9, 0.9, 0.2, 0.2])],
);

/** Four points with hollow flanks. */
function sparkle(x: number, y: number, reach: number): string {
  // The waist sets how hollow the flanks are. For a reach of 8.4 it is 2.52 and the tip offset
  // 0.84.
  const waist = reach * 0.3;
  const tip = reach * 0.1;
  const round = (value: number) => Math.round(value * 100) / 100;
  // One quarter, from the upper tip to the right one, turned four times.
  const quarter = [
    [-tip, -reach + tip],
    [0, -reach - tip * 0.4],
    [tip, -reach + tip],
    [waist * 0.55, -waist * 1.9],
    [waist, -waist],
    [waist * 1.9, -waist * 0.55],
    [reach - tip, -tip],
  ] as const;
  // The turns go clockwise on screen: up, right, down, left. Each quarter ends exactly where the
  // next one starts, so the L between them has no length.
  let path = '';
  for (const [cos, sin] of [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ] as const) {
    // The destructuring relies on the order of the seven points in the quarter.
    const [start, tipControl, tipEnd, firstControl, middle, secondControl, end] = quarter.map(
      ([px, py]) => `${round(x + px * cos - py * sin)} ${round(y + px * sin + py * cos)}`,
    );
    path += `${path ? 'L' : 'M'}${start}Q${tipControl} ${tipEnd}Q${firstControl} ${middle}Q${secondControl} ${end}`;
  }
  return `${path}Z`;
}

function gear(): string {
  // Eight teeth stand 0.785 radians apart, so half a tooth's turn must stay below 0.393 or
  // neighbours would overlap; the widest here is 0.26.
  const TEETH = 8;
  const corners = Array.from({ length: TEETH }, (_, tooth) => {
    const middle = (tooth / TEETH) * 2 * Math.PI;
    // Angles count clockwise from the top: tooth 0 points up, and tooth 2, a quarter turn on,
    // points right.
    const corner = (turn: number, radius: number) =>
      [12 + radius * Math.sin(middle + turn), 12 - radius * Math.cos(middle + turn)] as const;
    // Foot, tip, tip, foot, in clockwise order, because the polygon joins the corners as they
    // come.
    return [corner(-0.26, 7.6), corner(-0.19, 10), corner(0.19, 10), corner(0.26, 7.6)];
  });
  return polygon(corners.flat(), 0.9);
}
