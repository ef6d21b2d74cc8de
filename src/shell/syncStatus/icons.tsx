/*
 * Draws the cloud states, the sync arrows and the picture icon as outlines, from path data alone.
 */
import { outlined } from '../../icons/createAppIcon';

/**
 * Shared by the three cloud icons. It ends with a closed path, so each can append its own mark
 * with a new move command.
 */
const CLOUD = 'M7 19a4.6 4.6 0 0 1-.7-9.15a6 6 0 0 1 11.6.7A4.25 4.25 0 0 1 17.4 19z';

export const CloudDoneIcon = outlined('CloudDoneIcon', `${CLOUD}M9.3 13.4l2 2 3.5-3.8`);
export const CloudAlertIcon = outlined('CloudAlertIcon', `${CLOUD}M12 10v3M12 15.8v.1`);
export const CloudOffIcon = outlined('CloudOffIcon', `${CLOUD}M4.5 4.5l15.5 16`);
export const SyncNowIcon = outlined(
  'SyncNowIcon',
  'M4.6 10.5a7.6 7.6 0 0 1 13.9-2.5M19 4v4.3h-4.3M19.4 13.5a7.6 7.6 0 0 1-13.9 2.5M5 20v-4.3h4.3',
);
export const PicturesIcon = outlined(
  'PicturesIcon',
  'M6.5 4.5h11a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-11a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM4 16l4.5-4.5 5 5 2.5-2.5 4 3.5M15.5 9v.1',
);
