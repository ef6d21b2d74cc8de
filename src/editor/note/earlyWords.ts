import { translate } from '../../i18n/translate';

const MARK = 'data-zezar-early-words';

/** Catches what the user types between the wish for a new note and the moment its editor stands. */
export function catchEarlyWords(): void {
  const catcher = findCatcher() ?? document.createElement('textarea');
  catcher.setAttribute(MARK, '');
  catcher.setAttribute('aria-label', translate('common.startWriting'));
  // Out of sight, but not `hidden`: that would take no keys.
  Object.assign(catcher.style, { position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0' });
  if (!catcher.isConnected) document.body.append(catcher);
  catcher.focus({ preventScroll: true });
}

/** Call it once the editor has the focus: that ends a word that is still being composed. */
export function takeEarlyWords(): string {
  const catcher = findCatcher();
  catcher?.remove();
  return catcher?.value ?? '';
}

function findCatcher(): HTMLTextAreaElement | null {
  return document.querySelector<HTMLTextAreaElement>(`textarea[${MARK}]`);
}
