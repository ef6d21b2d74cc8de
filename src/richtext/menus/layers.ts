/** How the things that float over the text stack. */
export const MENU_Z_INDEX = {
  toolbar: 1300,
  contextMenu: 1400,
  slashMenu: 1450,
  blockBar: 1500,
  dropLine: 1520,
} as const;
