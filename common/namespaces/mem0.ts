/*
 * Binds the `mem0:` channels to typed signatures, for the memories themselves and for the engine
 * and model behind them. Calls on a person's whole store name its owner, while `delete` and
 * `update` go by `memoryId` alone and `revertChanges` by a list of changes. `search` and `get`
 * carry their list beside a failure too, so a page can read it before it looks at `success`.
 * `status` gives the engine's state once, and `onStatusChanged` brings later ones in the same
 * type, so one handler can serve both.
 */
import { ask, listener, request } from '../bridgeMembers';
import type { MemoryChange } from '../types/ai/conversation';
import type {
  FoundMemory,
  ListedMemory,
  MemoryAddition,
  MemoryIndexRun,
  MemoryListOptions,
  MemorySearchOptions,
  MemoryStats,
  MemoryUpdate,
  NewMemoryOptions,
} from '../types/ai/memory';
import type { MemoryEngineStatus } from '../types/ai/memoryEngine';
import type { Acknowledgement, Done, Failure, ResultEnvelope, ResultWith } from '../types/result';

/** Whose memories are meant. The program's own pages always say "current_user". */
interface MemoryOwner {
  /**
   * Stands beside `options`, not inside it, as in `{ userId: 'current_user', query: 'tea' }`. For
   * `clear` and `stats` it is the whole argument, so nothing else narrows what they cover.
   */
  readonly userId: string;
}

/** The assistant's long-term memory. */
export const mem0Members = {
  add: request('mem0:add')<
    (
      memory: MemoryOwner & { readonly content: string; readonly options?: NewMemoryOptions },
    ) => MemoryAddition | Failure
  >(),
  search:
    ask('mem0:search')<
      (
        search: MemoryOwner & { readonly query: string; readonly options?: MemorySearchOptions },
      ) =>
        | { readonly success: true; readonly results: readonly FoundMemory[] }
        | (Failure & { readonly results: readonly FoundMemory[] })
    >(),
  get: ask('mem0:get')<
    (
      list: MemoryOwner & { readonly options?: MemoryListOptions },
    ) =>
      | { readonly success: true; readonly memories: readonly ListedMemory[] }
      | (Failure & { readonly memories: readonly ListedMemory[] })
  >(),
  /** Fails without an error when there is no such memory. */
  delete: request('mem0:delete')<(memory: { readonly memoryId: number }) => Acknowledgement>(),
  clear: request('mem0:clear')<(owner: MemoryOwner) => ResultWith<{ readonly count: number }>>(),
  stats: ask('mem0:stats')<(owner: MemoryOwner) => ResultWith<{ readonly stats: MemoryStats }>>(),
  isAvailable: ask('mem0:is-available')<() => { readonly available: boolean }>(),
  cleanup: request('mem0:cleanup')<() => ResultWith<{ readonly removed: number; readonly merged: number }>>(),
  /** Indexes recent notes and todos now; a run that is under way is joined. */
  migrateHistorical: request('mem0:migrate-historical')<() => MemoryIndexRun>(),
  update:
    request('mem0:update')<
      (memory: { readonly memoryId: number; readonly content: string }) => MemoryUpdate | Failure
    >(),
  status: ask('mem0:status')<() => MemoryEngineStatus>(),
  retryInit: request('mem0:retry-init')<() => ResultEnvelope>(),
  /** Goes on to use the model once it is there. */
  downloadModel:
    request('mem0:download-model')<
      (model: {
        /**
         * The answer has three shapes. A cancelled download also has `success: false`, but with
         * `cancelled: true` and no `error`, so a page must tell it apart before it shows a
         * failure.
         */
        readonly modelId: string;
      }) => Done | { readonly success: false; readonly cancelled: true; readonly error?: undefined } | Failure
    >(),
  cancelDownload: ask('mem0:cancel-download')<() => Done>(),
  setModel: request('mem0:set-model')<(model: { readonly modelId: string }) => ResultEnvelope>(),
  setSetting:
    request('mem0:set-setting')<
      (setting: { readonly key: 'auto_memory'; readonly value: boolean }) => ResultEnvelope
    >(),
  revertChanges:
    request('mem0:revert-changes')<
      (undo: { readonly changes?: readonly MemoryChange[] }) => ResultWith<{ readonly reverted: number }>
    >(),
  onStatusChanged: listener('mem0:status-changed')<MemoryEngineStatus>(),
} as const;
