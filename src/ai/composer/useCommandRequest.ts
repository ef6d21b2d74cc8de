import { useEffect, useRef } from 'react';
import { useStore } from '../../store/useStore';
import type { AiChatSession } from '../session/useAiChatSession';
import type { Composer } from './Composer';

/** Takes what other screens ask of the assistant. While a reply grows, the request waits, in an empty composer to be seen. */
export function useCommandRequest(
  isListening: boolean,
  composer: Composer,
  { loading, send }: Pick<AiChatSession, 'loading' | 'send'>,
): void {
  const request = useStore((state) => (isListening ? state.aiCommandRequest : null));
  const shownId = useRef<string>(null);
  useEffect(() => {
    if (!request?.prompt && !request?.files) return;
    const { requestId, prompt, autoSend, ownText, files } = request;
    const { text } = composer.store.getState();
    const isShown = shownId.current === requestId;
    if (files) {
      if (useStore.getState().aiClaimCommandRequest(requestId)) void composer.takeOver(prompt, files);
      return;
    }
    if (loading) {
      if (isShown || (text.trim() !== '' && text !== prompt)) return;
      shownId.current = requestId;
      composer.setText(prompt);
      return;
    }
    if (!useStore.getState().aiClaimCommandRequest(requestId)) return;
    // What the user has made of it meanwhile is theirs to send.
    if (isShown && text.trim() !== '' && text !== prompt) return;
    if (autoSend) composer.sendPrompt(send, prompt, ownText);
    else composer.offer(prompt);
  }, [request, loading, composer, send]);
}
