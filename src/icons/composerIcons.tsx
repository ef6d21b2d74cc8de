/*
 * Draws the message composer's icons as outlines on one path each. The send arrow uses a width of
 * 2.2 instead of the default 1.8, so it looks heavier than its neighbours.
 */
import { outlined } from './createAppIcon';

export const SendIcon = outlined('SendIcon', 'M12 19V5.5M6.2 11L12 5.2L17.8 11', 2.2);

export const AttachIcon = outlined(
  'AttachIcon',
  'M19 11.6L12.2 18.4A4.5 4.5 0 0 1 5.8 12L12.9 4.9A3 3 0 0 1 17.2 9.2L10.2 16.2A1.5 1.5 0 0 1 8 14L14.3 7.7',
);

export const FileIcon = outlined(
  'FileIcon',
  'M13.5 3.5H8A2.5 2.5 0 0 0 5.5 6V18A2.5 2.5 0 0 0 8 20.5H16A2.5 2.5 0 0 0 18.5 18V8.5ZM13.2 3.8V8.8H18.2',
);

export const MicrophoneIcon = outlined(
  'MicrophoneIcon',
  'M9 6.5A3 3 0 0 1 15 6.5V11.5A3 3 0 0 1 9 11.5ZM5.8 11.5A6.2 6.2 0 0 0 18.2 11.5M12 17.8V20.8',
);
