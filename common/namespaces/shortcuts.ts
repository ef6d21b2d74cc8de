import { ask, request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type {
  ShortcutAction,
  ShortcutEntry,
  ShortcutTable,
  ShortcutUpdateAnswer,
} from '../types/system/shortcut';

export const shortcutsMembers = {
  /** With a complete table, that table is stored; it holds the new key already. */
  update:
    request('shortcut:update')<
      (
        id: string,
        key: string,
        action?: ShortcutAction,
        completeTable?: ShortcutTable,
      ) => ShortcutUpdateAnswer
    >(),
  reset: request('shortcut:reset')<(id: string) => ResultEnvelope<ShortcutEntry>>(),
  /** Stores the given table, or the program's own. */
  resetAll: request('shortcut:reset-all')<(defaults?: ShortcutTable) => ResultEnvelope<ShortcutTable>>(),
  getAll: ask('shortcut:get-all')<() => ResultEnvelope<ShortcutTable>>(),
  /** While a page records a key, the system-wide ones are let go, or it would never see them. Ends with the page. */
  setRecording: request('shortcut:set-recording')<(isRecording: boolean) => ResultEnvelope>(),
} as const;
