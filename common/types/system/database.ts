export interface DatabaseInfo {
  readonly path: string;
  readonly inTransaction: boolean;
  readonly open: boolean;
  readonly readonly: boolean;
}

/** What the database's own check found; `error` when it could not run. */
export interface IntegrityResult {
  readonly ok: boolean;
  readonly details?: readonly string[];
  readonly error?: string;
  readonly code?: string;
}

/** What the user has to know of the database. */
export type DatabaseTrouble =
  | {
      /** Another file has taken the place of the open one, or was written into it, and the program has changed over to that. */
      readonly kind: 'damaged' | 'replaced' | 'overwritten';
      /** The latest sound one, if any, or the former content. */
      readonly copy: string | null;
    }
  | {
      /** Something of the former edition could not be copied. */
      readonly kind: 'leftBehind';
      /** Where it lies. */
      readonly places: readonly string[];
    };

/** A step that fails does not stop the others. */
export interface DatabaseRepair {
  readonly beforeCheck: IntegrityResult;
  readonly walCheckpoint: boolean;
  readonly ftsRebuild: boolean;
  /** Null when the full-text table was not looked at. */
  readonly ftsUsable: boolean | null;
  readonly vacuum: boolean;
  readonly analyze: boolean;
  readonly afterCheck: IntegrityResult;
}
