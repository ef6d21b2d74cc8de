/*
 * Describes requests by group and name, each pairing a channel string with the signature that
 * types its arguments and answer. The two calendar groups are taken over whole from `calendars`,
 * while the others are spelled out here. Among those, reads and the exports go through `ask`, and
 * the import, the config updates, `addFocusTime` and `processRecurring` go through `request`. The
 * channel string need not follow the property names, so `tag.getPopular` here and
 * `tags.getPopular` have different channels that must not be mixed up.
 */
import { ask, request } from '../bridgeMembers';
import type {
  ExporterDescription,
  ImporterDescription,
  VaultExportConfig,
  VaultExportOptions,
  VaultExportResult,
  VaultImportConfig,
  VaultImportOptions,
  VaultImportResult,
} from '../types/files/obsidian';
import type { NoteActivity } from '../types/notes/note';
import type { TagRecord } from '../types/notes/tag';
import type { AttemptAnswer, ResultEnvelope } from '../types/result';
import type { LocalDay } from '../types/stored';
import type { TodoListOptions, TodoRecord, TodosExport } from '../types/todos/todo';
import { caldavRequests, googleCalendarRequests } from './calendars';

/** Requests that pages make by name only, through the generic `invoke`. */
export const pageOnlyRequests = {
  caldav: caldavRequests,
  googleCalendar: googleCalendarRequests,
  data: {
    importObsidianVault: request('data:import-obsidian-vault')<
      (options?: VaultImportOptions) => ResultEnvelope<VaultImportResult>
    >(),
    exportToObsidian:
      ask('data:export-to-obsidian')<(options?: VaultExportOptions) => ResultEnvelope<VaultExportResult>>(),
    /** Null for an importer that does not exist; "obsidian" is the only one. */
    getImporterConfig:
      ask('data:get-importer-config')<(name: string) => ResultEnvelope<VaultImportConfig | null>>(),
    updateImporterConfig: request('data:update-importer-config')<
      (update: {
        /**
         * The name travels inside the one `update` object, not as an argument of its own as in
         * `getImporterConfig`.
         */
        readonly importerName: string;
        /**
         * Partial, so the type accepts a single changed field, or none.
         */
        readonly config: Partial<VaultImportConfig>;
      }) => AttemptAnswer<boolean>
    >(),
    getExporterConfig:
      ask('data:get-exporter-config')<(name: string) => ResultEnvelope<VaultExportConfig | null>>(),
    updateExporterConfig: request('data:update-exporter-config')<
      (update: {
        /**
         * Same form as the importer's update, but the two config types differ, so the objects
         * can't be exchanged.
         */
        readonly exporterName: string;
        readonly config: Partial<VaultExportConfig>;
      }) => AttemptAnswer<boolean>
    >(),
    getAvailableImportersExporters: ask('data:get-available-importers-exporters')<
      () => ResultEnvelope<{
        /**
         * Importers and exporters come in one answer, so a page can list both after a single
         * request.
         */
        readonly importers: readonly ImporterDescription[];
        readonly exporters: readonly ExporterDescription[];
      }>
    >(),
  },
  note: {
    /** Both days are included. */
    getActivityRange:
      ask('note:get-activity-range')<
        (startDay: LocalDay, endDay: LocalDay) => ResultEnvelope<NoteActivity>
      >(),
  },
  tag: {
    /** Unlike `tags.getPopular`, unused tags are included. */
    getPopular: ask('tag:get-popular')<(limit?: number) => ResultEnvelope<readonly TagRecord[]>>(),
  },
  todo: {
    addFocusTime: request('todo:addFocusTime')<(id: number, seconds: number) => ResultEnvelope<TodoRecord>>(),
    export: ask('todo:export')<(options?: TodoListOptions) => ResultEnvelope<TodosExport>>(),
    /** Rows of an earlier form of repeating todos, not all that repeat. */
    getRecurring: ask('todo:getRecurring')<() => ResultEnvelope<readonly TodoRecord[]>>(),
    /** Does nothing: repeating todos move on when they are completed. */
    processRecurring:
      request('todo:processRecurring')<
        () => ResultEnvelope<{
          /**
           * The count and the list are both required by the type, so a caller that unwraps a
           * successful answer needs no check for a missing field.
           */
          readonly processedCount: number;
          readonly newTodos: readonly TodoRecord[];
        }>
      >(),
    /** Parents are named by their `sync_id`. */
    getSubtasks: ask('todo:getSubtasks')<(parentSyncId: string) => ResultEnvelope<readonly TodoRecord[]>>(),
    getSubtasksForParents: ask('todo:getSubtasksForParents')<
      (parentSyncIds: readonly string[]) => ResultEnvelope<readonly TodoRecord[]>
    >(),
  },
} as const;
