import { createAppIcon } from './createAppIcon';

/** A clock whose rim runs backwards. */
export const HistoryIcon = createAppIcon(
  'HistoryIcon',
  <g fill="none" stroke="currentColor" strokeWidth={1.9} strokeLinecap="round" strokeLinejoin="round">
    <path d="M4.2 14.6A8.3 8.3 0 1 0 4.6 8.4M3.6 4.2V8.8H8.2" />
    <path d="M12.1 7.8V12.3L15 14.2" opacity={0.6} />
  </g>,
);
