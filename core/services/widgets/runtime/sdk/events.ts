import { reportError } from './errors';

export type Listener = (payload: unknown) => void;

const listeners = new Map<string, Set<Listener>>();

/** Answers how to stop listening. */
export function on(event: string, listener: Listener): () => void {
  const ofEvent = listeners.get(event) ?? new Set();
  listeners.set(event, ofEvent.add(listener));
  return () => {
    ofEvent.delete(listener);
  };
}

export function emit(event: string, payload: unknown): void {
  // A copy: a listener that subscribes anew would otherwise be called without end.
  for (const listener of [...(listeners.get(event) ?? [])]) {
    try {
      listener(payload);
    } catch (error) {
      reportError(error);
    }
  }
}
