import { LAYERS } from '../../theme/layers';

/** Where floating panels stack: the selection panel above context menus, those of the assistant below both. */
export const PANEL_Z_INDEX = {
  contextMenu: LAYERS.contextMenu,
  selectionPanel: LAYERS.selectionPanel,
  aiPanel: LAYERS.assistantPanel,
} as const;

export type PanelLayer = keyof typeof PANEL_Z_INDEX;
