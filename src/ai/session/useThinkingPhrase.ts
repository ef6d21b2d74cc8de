/*
 * Gives a phrase to show while loading: one picked at once, then a new one at each interval. When
 * loading ends the last phrase stays.
 */
import { useEffect, useState } from 'react';
import { pickLoadingWord } from './loadingWords';

export const THINKING_PHRASE_INTERVAL_MS = 3500;

export function useThinkingPhrase(isLoading: boolean): string {
  const [phrase, setPhrase] = useState('Thinking… 思考中');
  useEffect(() => {
    if (!isLoading) return;
    const change = () => setPhrase(pickLoadingWord());
    change();
    const timer = setInterval(change, THINKING_PHRASE_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [isLoading]);
  return phrase;
}
