import { type LinkGraph, useLinkGraphStore } from '../../linkGraphStore';

/** Whatever goes wrong with the backlinks must not make a saved note look unsaved. */
export function updateLinkGraph(update: (graph: LinkGraph) => void): void {
  try {
    update(useLinkGraphStore.getState());
  } catch (error) {
    console.warn('rebuild link graph failed:', error);
  }
}
