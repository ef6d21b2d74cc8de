import { Fragment, type ReactNode } from 'react';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { copyForOthers } from '../../markdown/preview/copyForOthers';
import type { AiChatSession } from '../session/useAiChatSession';

interface MessageListProps extends Pick<AiChatSession, 'messages' | 'displayMessages'> {
  readonly children: (message: DisplayMessage) => ReactNode;
}

/** The stored messages that are to be seen, in a box of their own: what grows beneath it doesn't lay them out again. */
export function MessageList({ messages, displayMessages, children }: MessageListProps) {
  return (
    <div
      data-messages
      style={{ contain: 'content' }}
      onCopy={({ currentTarget }) => copyForOthers(currentTarget)}
    >
      {messages.map(
        (message, index) =>
          displayMessages.has(message) && <Fragment key={index}>{children(message)}</Fragment>,
      )}
    </div>
  );
}
