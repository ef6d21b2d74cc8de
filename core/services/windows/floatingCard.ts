/** Options of the small rounded windows that lie above all others and that only the program closes. */
export const FLOATING_CARD = {
  transparent: true,
  backgroundColor: '#00000000',
  hasShadow: false,
  cornerRadius: 16,
  alwaysOnTop: true,
  skipTaskbar: true,
  resizable: false,
  maximizable: false,
  minimizable: false,
  closable: false,
};
