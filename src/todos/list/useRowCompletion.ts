/*
 * Wraps `useCompletion` with seasonal effects: a chime on confirming, and a window event when the
 * change is `completed`, but not for another change.
 */
import { useStore } from '../../store/useStore';
import { useCompletion } from '../shared/useCompletion';
import { playCompletionChime } from './playCompletionChime';

/**
 * Asked at each event, so the hook doesn't subscribe to the setting.
 */
const isChristmas = () => useStore.getState().christmasMode;

/** The two-click completion, with bells and sparks in the season. */
export function useRowCompletion(afterChange: () => Promise<void>) {
  return useCompletion({
    onConfirmed: () => {
      if (isChristmas()) playCompletionChime();
    },
    onToggled: (change) => {
      if (change === 'completed' && isChristmas()) {
        window.dispatchEvent(new CustomEvent('zezar:christmas-celebrate', { detail: { kind: 'todo' } }));
      }
      return afterChange();
    },
  });
}
