import { outlined } from '../../../icons/createAppIcon';
import { circle } from '../../../icons/shapes';

const EYE = `M2.8 12C5 7.8 8.2 5.8 12 5.8S19 7.8 21.2 12C19 16.2 15.8 18.2 12 18.2S5 16.2 2.8 12Z${circle(12, 12, 2.7)}`;

export const EyeIcon = outlined('EyeIcon', EYE);

export const EyeOffIcon = outlined('EyeOffIcon', `${EYE}M4.5 4L19.5 20`);

export const HelpIcon = outlined(
  'HelpIcon',
  `${circle(12, 12, 9)}M9.5 9.6A2.5 2.5 0 1 1 13.2 11.8C12.4 12.3 12 12.7 12 13.6${circle(12, 16.7, 0.2)}`,
);

export const DisconnectIcon = outlined(
  'DisconnectIcon',
  'M10 4.5H7A2.5 2.5 0 0 0 4.5 7V17A2.5 2.5 0 0 0 7 19.5H10M10 12H20M16.5 8.2L20.2 12L16.5 15.8',
);
