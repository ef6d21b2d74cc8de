import { ask } from '../bridgeMembers';

export const logMembers = {
  /** Shows the folder of the log files and answers its path. */
  openDir: ask('log:open-dir')<() => { readonly success: true; readonly path: string }>(),
} as const;
