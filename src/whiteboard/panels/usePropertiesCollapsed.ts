import { useLayoutEffect, useState } from 'react';
import type { DrawingApi } from '../scene/componentScene';

const KEY = 'zezar.whiteboard.propertiesCollapsed';

/** Whether the properties panel is put away. It is remembered for all whiteboards, across restarts. */
export function usePropertiesCollapsed(api: DrawingApi | undefined, container: HTMLElement) {
  const [isCollapsed, setIsCollapsed] = useState(readCollapsed);
  useLayoutEffect(() => {
    container.toggleAttribute('data-properties-collapsed', isCollapsed);
  }, [container, isCollapsed]);

  const togglePropertiesPanel = () => {
    setIsCollapsed(!isCollapsed);
    storeCollapsed(!isCollapsed);
    // In the narrow layout the panel is a menu.
    api?.updateScene({ appState: { openPopup: null, openMenu: isCollapsed ? 'shape' : null } });
  };
  return { isCollapsed, togglePropertiesPanel };
}

function readCollapsed(): boolean {
  try {
    return localStorage.getItem(KEY) === 'true';
  } catch {
    return false; // A page without storage.
  }
}

function storeCollapsed(isCollapsed: boolean): void {
  try {
    localStorage.setItem(KEY, String(isCollapsed));
  } catch (error) {
    console.warn(`[WhiteboardEditor] ${KEY} 无法保存:`, error);
  }
}
