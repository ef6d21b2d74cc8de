import type { AIService } from '../AIService';
import type { ClipContract } from '../contracts/clipper';
import type { MemoryEngineContract } from '../contracts/memory';
import type { WidgetContract } from '../contracts/widgets';
import type { NoteService } from '../NoteService';
import type { TagService } from '../TagService';
import type { TodoService } from '../TodoService';

export interface McpServices {
  readonly noteService: NoteService;
  readonly todoService: TodoService;
  readonly tagService: TagService;
  readonly aiService: Pick<AIService, 'chat'>;
  readonly mem0Service?: Pick<MemoryEngineContract, 'addMemory' | 'searchMemories'>;
  /** This and the next exist only in the running program. */
  readonly clipService?: ClipContract;
  readonly widgetService?: Pick<WidgetContract, 'dao' | 'listWidgets' | 'getInstance'>;
}

export interface McpTool {
  readonly name: string;
  readonly description: string;
  /** The JSON schema of each argument. */
  readonly properties?: Record<string, object>;
  readonly required?: string[];
  /**
   * Each tool declares the arguments that its schema asks for. Nothing holds a client to them: as with requests from
   * pages, the services' own rules decide, and what they throw becomes the tool's error.
   */
  run(args: object, services: McpServices): object | Promise<object>;
}
