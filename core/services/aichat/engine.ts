import type { ActionContext, ToolArguments } from '../../../common/types/ai/conversation';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { WidgetProblem, WidgetSize } from '../../../common/types/widgets/widget';
import type { NoteDAO } from '../../dao/NoteDAO';
import type { TodoDAO } from '../../dao/TodoDAO';
import type { AIService } from '../aiService/AIService';
import type { Logger } from '../LoggerService';
import type { CurrentNoteGetter, TaskScheduler, ToolServices } from './tools/types';

/** What the parts of the chat service share. */
export interface Engine {
  readonly aiService: AIService;
  readonly noteDAO: NoteDAO;
  readonly todoDAO: TodoDAO;
  readonly optional: OptionalServices;
  readonly hooks: Hooks;
  readonly logger: Logger;
}

/** Read at each use: these may come later than the assistant, or never. */
export type OptionalServices = Pick<
  ToolServices,
  'noteService' | 'mem0Service' | 'webSearchService' | 'widgetService'
>;

/** The ways to the pages. A process without windows sets none. */
export interface Hooks {
  checkCanvas?: (request: CanvasCheckRequest) => Promise<CanvasCheckResult | null>;
  checkWidget?: (request: WidgetCheckRequest) => Promise<readonly WidgetProblem[] | null>;
  getCurrentNote?: CurrentNoteGetter;
  onNotesChanged?: (notes: readonly NoteRecord[], toolName: string) => void;
  onTodosChanged?: () => void;
  automationScheduler?: TaskScheduler;
}

export interface CanvasCheckRequest {
  readonly name: string;
  readonly args: ToolArguments;
  readonly actionContext?: ActionContext | null;
  readonly wantImage: boolean;
}

export type CanvasCheckResult =
  | { readonly ok: false; readonly error: string }
  /** The summary is for the model to read; the image is a data URL. */
  | {
      readonly ok: true;
      readonly summary: unknown;
      readonly warnings: readonly string[];
      readonly image?: string;
    };

export interface WidgetCheckRequest {
  readonly draftId: string;
  readonly sizes: readonly WidgetSize[];
}
