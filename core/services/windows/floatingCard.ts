/**
 * Options of the small rounded windows that lie above all others and that only the program closes. They take no words, so who
 * presses their buttons writes on elsewhere.
 */
export const FLOATING_CARD = {
  transparent: true,
  hasShadow: false,
  cornerRadius: 16,
  alwaysOnTop: true,
  focusable: false,
  skipTaskbar: true,
  resizable: false,
  maximizable: false,
  minimizable: false,
  closable: false,
};
