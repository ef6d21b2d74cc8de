import { createStore } from 'zustand';
import { useStore } from '../../store/useStore';

interface OutgoingRequest {
  readonly conversationId: string;
  /** Stopped before its reply began. */
  isCancelled: boolean;
  readonly end: () => void;
}

/** The requests of one screen whose replies have not begun. From then on the stream tells that they are under way. */
export class OutgoingRequests {
  readonly store = createStore<readonly OutgoingRequest[]>(() => []);

  begin(conversationId: string): Readonly<OutgoingRequest> {
    const end = () => {
      endWatch();
      this.store.setState((requests) => requests.filter((other) => other !== request), true);
    };
    const request: OutgoingRequest = { conversationId, isCancelled: false, end };
    const endWatch = useStore.subscribe(({ aiStreams }) => conversationId in aiStreams && end());
    this.store.setState((requests) => [...requests, request], true);
    return request;
  }

  has(conversationId: string | null): boolean {
    return this.find(conversationId) !== undefined;
  }

  cancel(conversationId: string): void {
    const request = this.find(conversationId);
    if (!request) return;
    request.isCancelled = true;
    request.end();
  }

  private find(conversationId: string | null): OutgoingRequest | undefined {
    return this.store.getState().find((request) => request.conversationId === conversationId);
  }
}
