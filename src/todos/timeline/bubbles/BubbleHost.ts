import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import type { TimelineActions } from '../actions/TimelineActions';
import type { FeedMedia, FeedMediaState } from '../feed/FeedMedia';
import type { BubbleLayers } from './BubbleLayers';

/** What bubbles and their layers need of the view. It stays the same while the view is open. */
export interface BubbleHost {
  readonly actions: TimelineActions;
  readonly layers: BubbleLayers;
  readonly media: FeedMedia;
}

export const BubbleHostContext = createContext<BubbleHost | null>(null);

export function useBubbleHost(): BubbleHost {
  const host = useContext(BubbleHostContext);
  if (!host) throw new Error('Bubbles stand inside the timeline');
  return host;
}

export function useFeedMedia<Value>(select: (state: FeedMediaState) => Value): Value {
  return useStore(useBubbleHost().media.store, select);
}
