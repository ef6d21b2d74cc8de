import type { WindowAbilities } from './protocol';

/** Where no screen sets a limit, everything works. */
export const ALL_ABILITIES: WindowAbilities = {
  frameless: true,
  hide: true,
  minimize: true,
  alwaysOnTop: true,
  alwaysBelow: true,
  skipTaskbar: true,
  allWorkspaces: true,
  opacity: true,
  outline: true,
  clickThrough: true,
  desktopLayer: true,
};
