/*
 * Sketches a device: a surface with a coloured title bar and a column of children below it. The
 * width comes from the kind of device and not from the children, so they are measured to fit
 * inside its margins. Their height then sets how tall the device is.
 */
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { columnHeight, measureAll, placeColumn, readGap } from '../../layout/containerRules';
import { cornerRadius, inset } from '../../layout/shapes';
import { drawTextIn, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';

const { border, semantics, surface } = CANVAS_DESIGN_TOKENS;

const PHONE_WIDTH = 300;
const DEVICE_WIDTHS = new Map([
  ['phone', PHONE_WIDTH],
  ['tablet', 480],
  ['desktop', 760],
  ['window', 560],
]);
const MIN_WIDTH = 180;
const BAR_HEIGHT = 40;
const MARGIN = 12;

/** The frame of a device, for sketches of an interface. */
export const screen: Primitive = ({ props, children }, offered) => {
  const device = DEVICE_WIDTHS.get(props.text('device')) ?? PHONE_WIDTH;
  // An offer can only narrow the device, and not below MIN_WIDTH. A phone offered 250 is 250 wide,
  // offered 100 it is 180, and offered 600 it stays 300.
  const w = offered !== null && offered < device ? Math.max(MIN_WIDTH, offered) : device;
  const gap = readGap(props);
  // Measured without a width, and the title adds nothing to the height, since the bar is always
  // BAR_HEIGHT tall.
  const title = wrapAndMeasure(props.text('title'), 14);
  measureAll(children, w - 2 * MARGIN);

  return {
    w,
    h: BAR_HEIGHT + columnHeight(children, gap) + 2 * MARGIN,
    place: (frame) => {
      const { bg, stroke } = props.tone('accent') ?? semantics.primary;
      const radius = cornerRadius(props, 20);
      const bar = { ...frame, height: BAR_HEIGHT };
      // The bar follows the surface it covers, and the title follows the bar. The children start
      // one margin below the bar, which matches the height reported above.
      return [
        createRectangleElement({ ...frame, bg: surface, stroke: border, radius }),
        createRectangleElement({ ...bar, bg, stroke, strokeWidth: 0, radius }),
        drawTextIn(title, inset(bar, MARGIN), { color: stroke, align: 'left' }),
        ...placeColumn(children, { ...inset(frame, MARGIN), y: frame.y + BAR_HEIGHT + MARGIN, gap }),
      ];
    },
  };
};
