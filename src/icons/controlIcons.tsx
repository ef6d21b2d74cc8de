/*
 * Draws buttons and status signs from computed outlines. Status signs are solid shapes with their
 * symbol cut out by the even-odd rule, while chevrons and the minus are a single filled stroke.
 */
import { createAppIcon, filled } from './createAppIcon';
import { circle, type Point, polygon, roundRect, stroke } from './shapes';

const LINE = 1.9;

const line = (...points: readonly Point[]) => stroke(LINE, ...points);

/**
 * The two bars need separate paths: joined in one even-odd path, their crossing would become a
 * hole. The plus below is split for the same reason.
 */
export const CloseIcon = createAppIcon(
  'CloseIcon',
  <>
    <path d={line([6.6, 6.6], [17.4, 17.4])} />
    <path d={line([17.4, 6.6], [6.6, 17.4])} />
  </>,
);

export const ChevronLeftIcon = filled('ChevronLeftIcon', [line([14.2, 6.4], [8.8, 12], [14.2, 17.6])]);

export const ChevronRightIcon = filled('ChevronRightIcon', [line([9.8, 6.4], [15.2, 12], [9.8, 17.6])]);

export const ChevronDownIcon = filled('ChevronDownIcon', [line([6.8, 9.6], [12, 14.8], [17.2, 9.6])]);

export const ClockIcon = filled('ClockIcon', [
  circle(12, 12, 9.3),
  stroke(2, [12, 7], [12, 12.4], [15.4, 14.6]),
]);

export const PlusIcon = createAppIcon(
  'PlusIcon',
  <>
    <path d={line([12, 5.6], [12, 18.4])} />
    <path d={line([5.6, 12], [18.4, 12])} />
  </>,
);

export const MinusIcon = filled('MinusIcon', [line([5.6, 12], [18.4, 12])]);

/** A window that leaves another. */
export const OpenWindowIcon = filled(
  'OpenWindowIcon',
  [roundRect(8.6, 3, 12.6, 10.6, 2.8)],
  [roundRect(2.8, 9.4, 11.6, 11.6, 2.8)],
);

export const SuccessIcon = filled('SuccessIcon', [
  circle(12, 12, 9.5),
  stroke(2, [7.9, 12.3], [10.8, 15.2], [16.2, 9.3]),
]);

/**
 * The bar ends at 13.6 and the dot begins at 15.2, a gap of 1.6; the info sign has the same gap
 * with the dot on top.
 */
export const ErrorIcon = filled('ErrorIcon', [
  circle(12, 12, 9.5),
  roundRect(11, 6.6, 2, 7, 1),
  circle(12, 16.4, 1.2),
]);

export const InfoIcon = filled('InfoIcon', [
  circle(12, 12, 9.5),
  circle(12, 7.6, 1.2),
  roundRect(11, 10.4, 2, 7, 1),
]);

/**
 * The corners lie close to the grid's edge because rounding pulls them in: the tip at y 1.4 ends
 * up near 4.
 */
export const WarningIcon = filled('WarningIcon', [
  polygon(
    [
      [12, 1.4],
      [23.2, 21],
      [0.8, 21],
    ],
    2.6,
  ),
  roundRect(11, 8.4, 2, 6, 1),
  circle(12, 17.2, 1.2),
]);
