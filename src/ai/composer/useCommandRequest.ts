import { useEffect } from 'react';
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
  useEffect(() => {
    if (!request?.prompt) return;
    const { requestId, prompt, autoSend } = request;
    if (loading) return composer.setText(prompt);
    if (!useStore.getState().aiClaimCommandRequest(requestId)) return;
    if (autoSend) composer.sendPrompt(send, prompt);
    else composer.offer(prompt);
  }, [request, loading, composer, send]);
}
