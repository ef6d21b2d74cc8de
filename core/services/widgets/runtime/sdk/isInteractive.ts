const ROLES = ['button', 'checkbox', 'switch', 'slider', 'tab', 'menuitem'];

const INTERACTIVE = [
  'button, a[href], input, textarea, select, label, summary',
  '[contenteditable=""], [contenteditable="true"], [onclick]',
  ...ROLES.map((role) => `[role="${role}"]`),
].join(', ');

/** Whether a click on it would do something. A card on the desktop lets all other clicks through. */
export function isInteractive(element: Element | null): boolean {
  if (!element || element === document.body || element === document.documentElement) return false;
  return (
    element.matches(INTERACTIVE) ||
    getComputedStyle(element).cursor === 'pointer' ||
    isInteractive(element.parentElement)
  );
}
