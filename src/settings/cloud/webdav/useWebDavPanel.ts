/*
 * Connects a component to a `WebDavPanelModel`: it returns the model's state, its draft setter and
 * the handlers for the buttons. Model and handlers are made in `useState` initialisers, so they
 * stay the same objects across renders, and the effect hands back the result of `follow()` as its
 * cleanup.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useError } from '../../../ui/notify/useError';
import { usePolling } from '../usePolling';
import { ConnectionActions } from './ConnectionActions';
import { cleanUpImages } from './cleanUpImages';
import { SyncActions } from './SyncActions';
import { WebDavPanelModel } from './WebDavPanelModel';

export type WebDavHandlers = ReturnType<typeof createHandlers>;

export function useWebDavPanel() {
  const { showError } = useError();
  const [panel] = useState(() => new WebDavPanelModel(showError));
  const [handlers] = useState(() => createHandlers(panel));
  useEffect(() => panel.follow(), [panel]);
  usePolling(panel.reload);
  return { state: useStore(panel.store), setDraft: panel.setDraft, handlers };
}

/**
 * Spreading copies an instance's own properties and not its prototype methods, so a handler in
 * either class must be a field, such as an arrow function.
 */
function createHandlers(panel: WebDavPanelModel) {
  return {
    ...new ConnectionActions(panel),
    ...new SyncActions(panel),
    onCleanup: (retentionDays: number) => cleanUpImages(panel, retentionDays),
    onCloseMessage: () => panel.set({ message: undefined }),
  };
}
