/** Where the keyboard goes on when what had the focus has gone: at the start of the view. */
export function focusView(): void {
  const view = document.querySelector('main');
  if (!view) return;
  view.tabIndex = -1;
  view.style.outline = 'none';
  view.onpointerdown = () => {
    // Otherwise a click beside a text would end here, and the keys would no longer scroll what was clicked.
    view.removeAttribute('tabindex');
  };
  view.focus({ preventScroll: true });
}
