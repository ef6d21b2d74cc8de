/*
 * Declares the channel on which commands of the application menu arrive.
 */
import { listener } from '../bridgeMembers';
import type { MenuCommand } from '../types/system/menuCommand';

export const appMenuMembers = {
  onCommand: listener('app-menu:command')<MenuCommand>(),
} as const;
