import type { TurnScene } from '../../../common/types/ai/aiSession';
import type { UserContent } from '../../../common/types/ai/conversation';
import type { PageLocation } from '../../utils/pageLocation';
import type { ActionDeps } from '../actions/actionDeps';

/** How a screen takes part in a conversation. Each is read at the moment when it is needed. */
export interface SessionOptions {
  /** Null while there is none yet: the first message begins it. */
  readonly conversationId: string | null;
  readonly noteId: number | string | null;
  readonly scene: TurnScene;
  readonly requestPrefix: string;
  readonly getLocation?: () => PageLocation | null | undefined;
  readonly defaultTitle?: string;
  readonly actionDeps?: ActionDeps;
  readonly onTodoUpdated?: () => void;
  readonly onConversationSwitched?: (conversationId: string | null) => void;
  /** Before any request. */
  readonly onSendAccepted?: () => void;
  /** Only while the conversation of the request is still shown. */
  readonly onSendSettled?: () => void;
}

export interface OutgoingMessage {
  readonly text?: string;
  /** What is sent, where that is more than the text. */
  readonly content?: UserContent;
  /** It was accepted but never recorded: the composer gets it back, for the conversation that it was meant for. */
  readonly onReturned?: (conversationId: string) => void;
}
