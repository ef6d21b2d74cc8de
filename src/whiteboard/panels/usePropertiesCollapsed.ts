import { useLayoutEffect, useState } from 'react';
import { readStored, writeStored } from '../../utils/pageStorage';
import type { DrawingApi } from '../scene/componentScene';

const KEY = 'zezar.whiteboard.propertiesCollapsed';

/** Whether the properties panel is put away. It is remembered for all whiteboards, across restarts. */
export function usePropertiesCollapsed(api: DrawingApi | undefined, container: HTMLElement) {
  const [isCollapsed, setIsCollapsed] = useState(() => readStored(KEY) === true);
  useLayoutEffect(() => {
    container.toggleAttribute('data-properties-collapsed', isCollapsed);
  }, [container, isCollapsed]);

  const togglePropertiesPanel = () => {
    setIsCollapsed(!isCollapsed);
    writeStored(KEY, !isCollapsed);
    // In the narrow layout the panel is a menu.
    api?.updateScene({ appState: { openPopup: null, openMenu: isCollapsed ? 'shape' : null } });
  };
  return { isCollapsed, togglePropertiesPanel };
}
