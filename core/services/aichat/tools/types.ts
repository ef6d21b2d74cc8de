import type { ChatCompletion, ChatMessage, ChatOptions } from '../../../../common/types/ai/ai';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import type { NoteDAO } from '../../../dao/NoteDAO';
import type { SettingDAO } from '../../../dao/SettingDAO';
import type { TodoDAO } from '../../../dao/TodoDAO';
import type { Mem0Service } from '../../memory/Mem0Service';
import type { NoteService } from '../../notes/NoteService';
import type { WebSearchService } from '../../websearch';
import type { WidgetService } from '../../widgets/WidgetService';
import type { ToolRuntime } from '../agent/types';
import type { AutomationScheduler } from '../automation/AutomationScheduler';
import type { KnownNotes } from '../execution/KnownNotes';

/** What one call of a tool may use. What is optional may not be running. */
export interface ToolServices {
  readonly aiService: {
    chat(
      messages: readonly ChatMessage[],
      options: ChatOptions & { readonly signal?: AbortSignal },
    ): Promise<ResultEnvelope<ChatCompletion>>;
  };
  readonly noteDAO: NoteDAO;
  readonly todoDAO: TodoDAO;
  readonly settingDAO: Pick<SettingDAO, 'get'>;
  /** The settings that only the page knows, as they came with the request. */
  readonly appSettings: Readonly<Record<string, unknown>>;
  readonly getCurrentNote?: CurrentNoteGetter;
  /** Told of every note whose text goes to the model. */
  readonly knownNotes?: Pick<KnownNotes, 'read'>;
  readonly noteService?: Pick<NoteService, 'renameLinks'>;
  readonly mem0Service?: Mem0Service;
  readonly webSearchService?: Pick<WebSearchService, 'search'>;
  readonly widgetService?: WidgetService;
  readonly automationScheduler?: TaskScheduler;
}

export type CurrentNoteGetter = () => Promise<NoteRecord | null | undefined>;

export type TaskScheduler = Pick<AutomationScheduler, 'add' | 'list' | 'remove'>;

/** Answers JSON text. A failure has an `error`, worded so that the model can correct its call. */
export type ToolHandler = (
  args: ToolArguments,
  runtime: ToolRuntime,
  services: ToolServices,
) => Promise<string>;

/** A handler before its answer has become text. */
export type Tool = (
  args: ToolArguments,
  services: ToolServices,
  runtime: ToolRuntime,
) => object | Promise<object>;

export type Tools = Readonly<Record<string, Tool>>;
