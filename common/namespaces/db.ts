import { ask, listener } from '../bridgeMembers';
import type { ResultWith } from '../types/result';
import type { DatabaseInfo, DatabaseRepair, DatabaseTrouble } from '../types/system/database';

export const dbMembers = {
  /** Null until the database is open. */
  getInfo: ask('db:get-info')<() => DatabaseInfo | { readonly error: string } | null>(),
  repair: ask('db:repair')<() => ResultWith<{ readonly results: DatabaseRepair }>>(),
  /** Waits for the check of the start. */
  findTrouble: ask('db:find-trouble')<() => DatabaseTrouble | null>(),
  /** The user has read of it. */
  forgetTrouble: ask('db:forget-trouble')<() => void>(),
  /** Whether the user has waited a second for another process that has the database. */
  onWaiting: listener('db:waiting')<boolean>(),
} as const;
