/*
 * Draws an open eye, and the same eye with a diagonal stroke across it, from one path.
 */
import { outlined } from '../../../icons/createAppIcon';
import { circle } from '../../../icons/shapes';

const EYE = `M2.8 12C5 7.8 8.2 5.8 12 5.8S19 7.8 21.2 12C19 16.2 15.8 18.2 12 18.2S5 16.2 2.8 12Z${circle(12, 12, 2.7)}`;

export const EyeIcon = outlined('EyeIcon', EYE);

export const EyeOffIcon = outlined('EyeOffIcon', `${EYE}M4.5 4L19.5 20`);
