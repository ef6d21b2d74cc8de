import type { DesktopSignal } from './signal';

/**
 * Tells the desktop the colour behind the page, which its window shows until the browser has drawn, and at the edges while
 * it grows.
 */
export function watchGround(signal: DesktopSignal): void {
  const tell = () => {
    // Before the styles are there, the page has no colour of its own.
    if (document.body) signal({ type: 'ground', colour: getComputedStyle(document.body).backgroundColor });
  };
  // The browser draws nothing before the styles have come.
  requestAnimationFrame(tell);
  new MutationObserver(tell).observe(document.documentElement, { attributeFilter: ['data-theme'] });
}
