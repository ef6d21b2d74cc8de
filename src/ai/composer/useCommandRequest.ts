import { useEffect, useRef } from 'react';
import { useStore } from '../../store/useStore';
import type { AiChatSession } from '../session/useAiChatSession';
import type { Composer } from './Composer';

/** Takes what other screens ask of the assistant. While a reply grows, the request waits in the composer. */
export function useCommandRequest(
  isListening: boolean,
  composer: Composer,
  { loading, send }: Pick<AiChatSession, 'loading' | 'send'>,
): void {
  const request = useStore((state) => (isListening ? state.aiCommandRequest : null));
  const waitingId = useRef<string>(null);
  useEffect(() => {
    if (!request?.prompt) return;
    const { requestId, prompt, autoSend, ownText } = request;
    const hasWaited = waitingId.current === requestId;
    if (loading) {
      waitingId.current = requestId;
      if (!hasWaited) composer.setText(prompt);
      return;
    }
    if (!useStore.getState().aiClaimCommandRequest(requestId)) return;
    // What the user has made of it meanwhile is theirs to send.
    const { text } = composer.store.getState();
    if (hasWaited && text.trim() !== '' && text !== prompt) return;
    if (autoSend) composer.sendPrompt(send, prompt, ownText);
    else composer.offer(prompt);
  }, [request, loading, composer, send]);
}
