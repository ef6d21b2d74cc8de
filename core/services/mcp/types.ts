import type { AIService } from '../aiService/AIService';
import type { ClipService } from '../clipper/ClipService';
import type { Mem0Service } from '../memory/Mem0Service';
import type { NoteService } from '../notes/NoteService';
import type { TagService } from '../tags/TagService';
import type { TodosForPrograms } from '../todos/TodoService';
import type { WidgetService } from '../widgets/WidgetService';

type Memory = Pick<Mem0Service, 'addMemory' | 'searchMemories'>;

export interface McpServices {
  readonly noteService: NoteService;
  readonly todoService: TodosForPrograms;
  readonly tagService: TagService;
  readonly aiService: Pick<AIService, 'chat'>;
  readonly mem0Service?: Memory;
  /** Looks again where there was no memory at the start: its model may have come since. */
  readonly startMemory?: () => Promise<Memory | undefined>;
  /** Runs before a client gets its answer. */
  readonly afterCall?: () => void;
  /** This and the next exist only in the running program. */
  readonly clipService?: Pick<ClipService, 'clipUrl'>;
  readonly widgetService?: Pick<WidgetService, 'dao' | 'listWidgets' | 'getInstance'>;
}

export interface McpTool {
  readonly name: string;
  readonly description: string;
  /** The JSON schema of each argument. */
  readonly properties?: Record<string, object>;
  readonly required?: string[];
  /** What it reads besides. Clients hand back whole records, and know more fields from them. */
  readonly alsoReads?: readonly string[];
  /** It writes nothing into the database, and so need not wait for it. */
  readonly asks?: true;
  /**
   * Each tool declares the arguments that its schema asks for. A client is held to their names alone: as with requests from
   * pages, the services' own rules decide, and what they throw becomes the tool's error. The last argument names the client,
   * for what is remembered of each.
   */
  run(args: object, services: McpServices, client: string): object | Promise<object>;
}
