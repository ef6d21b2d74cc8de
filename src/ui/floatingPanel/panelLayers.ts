/** Where floating panels stack: the selection panel above context menus, those of the assistant below both. */
export const PANEL_Z_INDEX = { contextMenu: 1500, selectionPanel: 1560, aiPanel: 1340 } as const;

export type PanelLayer = keyof typeof PANEL_Z_INDEX;
