/*
 * Defines two icons as SVG path data: a question mark in a circle, and an arrow leaving an open
 * frame.
 */
import { outlined } from '../../../icons/createAppIcon';
import { circle } from '../../../icons/shapes';

export const HelpIcon = outlined(
  'HelpIcon',
  `${circle(12, 12, 9)}M9.5 9.6A2.5 2.5 0 1 1 13.2 11.8C12.4 12.3 12 12.7 12 13.6${circle(12, 16.7, 0.2)}`,
);

export const DisconnectIcon = outlined(
  'DisconnectIcon',
  'M10 4.5H7A2.5 2.5 0 0 0 4.5 7V17A2.5 2.5 0 0 0 7 19.5H10M10 12H20M16.5 8.2L20.2 12L16.5 15.8',
);
