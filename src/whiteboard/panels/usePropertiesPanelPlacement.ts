/*
 * Runs a PanelPlacement while there is an api and it isn't disabled, and replaces it when an input
 * changes.
 */
import { use, useEffect } from 'react';
import { loadDrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from '../scene/componentScene';
import { PanelPlacement } from './PanelPlacement';

export function usePropertiesPanelPlacement(
  api: DrawingApi | undefined,
  container: HTMLElement,
  disabled: boolean,
): void {
  const component = use(loadDrawingComponent());
  useEffect(() => {
    // React calls what start answers as the effect's cleanup.
    if (api && !disabled) return new PanelPlacement(component, api, container).start();
  }, [component, api, container, disabled]);
}
