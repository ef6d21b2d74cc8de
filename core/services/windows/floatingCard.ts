/** Options of the small rounded windows that lie above all others and that only the program closes. */
export const FLOATING_CARD = {
  transparent: true,
  hasShadow: false,
  cornerRadius: 16,
  alwaysOnTop: true,
  skipTaskbar: true,
  resizable: false,
  maximizable: false,
  minimizable: false,
  closable: false,
};
