import { applyChunk } from '../../../../common/chat/draft';
import type { ActiveStream } from '../../../../common/types/ai/aiSession';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import type { SessionBroadcast } from './StoredConversations';

/** A draft holds the whole text so far, so one for every token would send the reply thousands of times. */
const DRAFT_BROADCAST_MS = 50;

/** A reply while it grows, as all windows see it. */
export class ConversationRun implements ActiveStream {
  readonly conversationId: string;
  readonly requestId: string;
  readonly abortHandle = new AbortController();
  draft: ActiveStream['draft'];
  private lastBroadcastAt = 0;
  private pendingTimer?: NodeJS.Timeout;

  constructor(
    { conversationId, requestId, draft }: ActiveStream,
    private readonly broadcast: SessionBroadcast,
  ) {
    this.conversationId = conversationId;
    this.requestId = requestId;
    this.draft = draft;
  }

  add(chunk: ChatChunk): void {
    this.draft = applyChunk(this.draft, chunk);
    if (Date.now() - this.lastBroadcastAt >= DRAFT_BROADCAST_MS) this.publish();
    else this.pendingTimer ??= setTimeout(() => this.publish(), DRAFT_BROADCAST_MS);
  }

  publish(): void {
    this.lastBroadcastAt = Date.now();
    this.send(this.draft);
  }

  end(): void {
    this.send(null);
  }

  private send(draft: ActiveStream['draft'] | null): void {
    clearTimeout(this.pendingTimer);
    this.pendingTimer = undefined;
    const { conversationId, requestId } = this;
    this.broadcast('ai:session-stream', { conversationId, requestId, draft });
  }
}
