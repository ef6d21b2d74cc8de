/*
 * Describes what the clipper is handed from outside, so that it depends on a few methods of the
 * other services rather than on their whole classes. Notes and images are required; code that uses
 * any of the others must cope with their absence.
 */
import type { ClipSettings } from '../../../common/types/plugins/clip';
import type { Broadcast } from '../../utils/windows/broadcast';
import type { AIChatService } from '../aichat';
import type { AIService } from '../aiService/AIService';
import type { ImageService } from '../images/ImageService';
import type { NoteService } from '../notes/NoteService';
import type { TodoService } from '../todos/TodoService';

export type ClipChat = Pick<AIChatService, '_generatePlainText' | 'autoAnnotate'>;

export interface ClipDependencies {
  readonly noteService: NoteService;
  readonly imageService: Pick<ImageService, 'saveImage'>;
  readonly todoService?: Pick<TodoService, 'createTodo'>;
  readonly aiService?: Pick<AIService, 'getConfig'>;
  /** None until the assistant has started. */
  readonly getChatService?: () => ClipChat | null | undefined;
  readonly broadcast?: Broadcast;
  /**
   * A function, so the settings can be asked for anew at each use.
   */
  readonly getDefaults?: () => ClipSettings;
}
