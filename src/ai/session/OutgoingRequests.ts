import { createStore } from 'zustand';
import type { DisplayMessage, UserMessage } from '../../../common/types/ai/conversation';
import { useStore } from '../../store/useStore';
import { selectMessages } from './messages';

interface OutgoingRequest {
  readonly conversationId: string;
  /** Unless an old one is asked again. */
  readonly question?: UserMessage;
  /** How many the conversation had. */
  readonly questionsBefore: number;
  /** Stopped before its reply began. */
  isCancelled: boolean;
  readonly end: () => void;
}

/** A question is to be seen before the core has recorded it, which can take a while. */
export function withQuestion(
  messages: readonly DisplayMessage[],
  request: OutgoingRequest | undefined,
): readonly DisplayMessage[] {
  if (!request?.question || countQuestions(messages) > request.questionsBefore) return messages;
  return [...messages, request.question];
}

function countQuestions(messages: readonly DisplayMessage[]): number {
  return messages.filter((message) => message?.role === 'user').length;
}

/** The requests of one screen whose replies have not begun. From then on the stream tells that they are under way. */
export class OutgoingRequests {
  readonly store = createStore<readonly OutgoingRequest[]>(() => []);

  begin(conversationId: string, question?: UserMessage): Readonly<OutgoingRequest> {
    const end = () => {
      endWatch();
      this.store.setState((requests) => requests.filter((other) => other !== request), true);
    };
    const questionsBefore = countQuestions(selectMessages(useStore.getState(), conversationId));
    const request: OutgoingRequest = { conversationId, question, questionsBefore, isCancelled: false, end };
    const endWatch = useStore.subscribe(({ aiStreams }) => conversationId in aiStreams && end());
    this.store.setState((requests) => [...requests, request], true);
    return request;
  }

  has(conversationId: string | null): boolean {
    return this.find(conversationId) !== undefined;
  }

  find(conversationId: string | null): OutgoingRequest | undefined {
    return this.store.getState().find((request) => request.conversationId === conversationId);
  }

  cancel(conversationId: string): void {
    const request = this.find(conversationId);
    if (!request) return;
    request.isCancelled = true;
    request.end();
  }
}
