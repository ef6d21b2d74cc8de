import { toAppAddress } from '../../../../common/addresses';
import { refuseDefault } from './refuseDefault';

/**
 * The page stays until the core ends it: closing is refused, the core decides what it means. So is every way to another
 * address; `refused` hears where it would have led. The page may load itself anew.
 */
export function guardLeaving(refused: (address: string) => void): void {
  const refuse = (address: string) => {
    const meant = describe(address);
    if (meant) refused(meant);
  };
  guardPage(refuse);
  guardLinks(refuse);
}

function guardPage(refuse: (address: string) => void): void {
  let isReloading = false;
  addEventListener('beforeunload', (event) => {
    if (!isReloading) event.preventDefault();
  });

  // Not every browser that shows the page as a visitor has it.
  window.navigation?.addEventListener('navigate', (event) => {
    const { destination, downloadRequest, navigationType } = event;
    if (destination.sameDocument || downloadRequest !== null) return;
    if (navigationType === 'reload') {
      isReloading = true;
      return;
    }
    event.preventDefault();
    refuse(destination.url);
  });
}

/** With a modifier key or the middle button, the browser opens links in windows of its own. */
export function guardLinks(refuse: (address: string) => void): void {
  const clicked = (event: MouseEvent) => {
    const { button, ctrlKey, shiftKey, altKey, metaKey } = event;
    const isModified = button === 0 && (ctrlKey || shiftKey || altKey || metaKey);
    const link = event.composedPath().find(isLink);
    if (!link || !(isModified || button === 1)) return;
    refuseDefault(event);
    // Later: the page's own handlers may do something else with the click.
    setTimeout(() => {
      if (!event.defaultPrevented) refuse(link.href);
    });
  };
  addEventListener('click', clicked, true);
  addEventListener('auxclick', clicked, true);
}

function isLink(target: EventTarget): target is HTMLAnchorElement | HTMLAreaElement {
  return (target instanceof HTMLAnchorElement || target instanceof HTMLAreaElement) && target.href !== '';
}

/** On the page's own origin only what stands behind `app://` means something to others. */
function describe(address: string): string | undefined {
  const { origin, pathname, search } = new URL(address);
  return origin === location.origin ? toAppAddress(pathname + search) : address;
}
