/** What lies over what, from the bottom up. Only a card that is being dragged lies higher. */
export const LAYERS = {
  titleBar: 1000,
  tableScrollbar: 1200,
  textToolbar: 1300,
  whiteboardPanel: 1300,
  blockBar: 1310,
  dropLine: 1320,
  assistantPanel: 1340,
  dialog: 1350,
  textContextMenu: 1400,
  assistantHistory: 1400,
  snow: 1401,
  slashMenu: 1450,
  contextMenu: 1500,
  selectionPanel: 1560,
  /** Above every panel: whoever asks waits for the answer. */
  question: 1600,
  tour: 1600,
  lightbox: 1650,
  hoverCard: 2000,
} as const;
