import type { ClipSettings } from '../../../common/types/clip';
import type { Broadcast } from '../../utils/broadcast';
import type { AIService } from '../AIService';
import type { AIChatService } from '../aichat';
import type { ImageService } from '../ImageService';
import type { NoteService } from '../NoteService';
import type { TodoService } from '../TodoService';

export type ClipChat = Pick<AIChatService, '_generatePlainText' | 'autoAnnotate'>;

export interface ClipDependencies {
  readonly noteService: NoteService;
  readonly imageService: Pick<ImageService, 'saveImage'>;
  readonly todoService?: Pick<TodoService, 'createTodo'>;
  readonly aiService?: Pick<AIService, 'getConfig'>;
  /** None until the assistant has started. */
  readonly getChatService?: () => ClipChat | null | undefined;
  readonly broadcast?: Broadcast;
  readonly getDefaults?: () => ClipSettings;
}
