import { request } from '../bridgeMembers';
import type { ResultWith } from '../types/result';
import type { DatabaseInfo, DatabaseRepair } from '../types/system/database';

export const dbMembers = {
  /** Null until the database is open. */
  getInfo: request('db:get-info')<() => DatabaseInfo | { readonly error: string } | null>(),
  repair: request('db:repair')<() => ResultWith<{ readonly results: DatabaseRepair }>>(),
} as const;
