/*
 * Draws the sun, moon and screen symbols for the theme choice as outlined icons, from SVG path
 * data that shape helpers partly supply.
 */
import { outlined } from '../../icons/createAppIcon';
import { circle, roundRect } from '../../icons/shapes';

export const SunIcon = outlined(
  'SunIcon',
  `${circle(12, 12, 4)}M12 3V5M12 19V21M3 12H5M19 12H21M5.6 5.6L7 7M17 17L18.4 18.4M5.6 18.4L7 17M17 7L18.4 5.6`,
);
export const MoonIcon = outlined('MoonIcon', 'M20 14.2A8.3 8.3 0 1 1 9.8 4A7 7 0 0 0 20 14.2Z');
export const ScreenIcon = outlined('ScreenIcon', `${roundRect(3, 4.5, 18, 12, 2.5)}M12 16.5V20M8.5 20H15.5`);
