/*
 * Draws an arrow pointing down to a line, as an outlined icon.
 */
import { outlined } from '../../icons/createAppIcon';

export const DownloadIcon = outlined('DownloadIcon', 'M12 4V15M7.5 10.5L12 15L16.5 10.5M5 19.5H19');
