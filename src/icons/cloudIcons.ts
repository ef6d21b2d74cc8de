/*
 * Draws cloud states and sync subjects as line icons. The cloud variants append a mark to one
 * shared outline, so they keep the same size and position.
 */
import { outlined } from './createAppIcon';
import { circle, roundRect } from './shapes';

/**
 * The outline ends with Z, so each appended mark must begin with its own M.
 */
const CLOUD = 'M7 18.5A4.5 4.5 0 0 1 6.3 9.6A6 6 0 0 1 17.8 10.5A4 4 0 0 1 17.5 18.5Z';

export const CloudIcon = outlined('CloudIcon', CLOUD);
export const CloudOffIcon = outlined('CloudOffIcon', `${CLOUD}M4 4L20 21`);
export const CloudDoneIcon = outlined('CloudDoneIcon', `${CLOUD}M9.2 13L11.2 15L14.8 11.2`);
/**
 * The last line is 0.1 long; its round ends make it a dot.
 */
export const CloudAlertIcon = outlined('CloudAlertIcon', `${CLOUD}M12 9.6V12.6M12 15.4V15.5`);
export const CloudUploadIcon = outlined(
  'CloudUploadIcon',
  `${CLOUD}M12 15.5V10.5M9.8 12.5L12 10.3L14.2 12.5`,
);

export const SyncIcon = outlined(
  'SyncIcon',
  'M4.6 11A7.5 7.5 0 0 1 18.6 8.6M19.4 4.6V9H15M19.4 13A7.5 7.5 0 0 1 5.4 15.4M4.6 19.4V15H9',
);

export const NotesIcon = outlined('NotesIcon', `${roundRect(5, 3.5, 14, 17, 3)}M9 9H15M9 13H13.5`);
export const ImagesIcon = outlined(
  'ImagesIcon',
  `${roundRect(3.5, 4.5, 17, 15, 3)}${circle(9, 9.8, 1.3)}M6 19L14.5 12L20.3 16.5`,
);
/**
 * Both axes use 4 and 13.5, giving four squares of 6.5 with gaps of 3.
 */
export const WidgetsIcon = outlined(
  'WidgetsIcon',
  [4, 13.5].flatMap((x) => [4, 13.5].map((y) => roundRect(x, y, 6.5, 6.5, 1.8))).join(''),
);
