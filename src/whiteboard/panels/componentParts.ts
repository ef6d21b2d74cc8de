/** The drawing component offers no places for what the editor adds, so they are found in its page. Wide layout first. */
export const PARTS = {
  root: '.excalidraw-container',
  menuButton: '.main-menu-trigger',
  tools: '.shapes-section, .App-top-bar > section',
  zoom: '.zoom-actions, .App-bottom-bar .App-toolbar-content',
  properties: '.App-menu__left, .App-mobile-menu',
  contextMenu: '.context-menu',
  popUp: '[data-radix-popper-content-wrapper]',
  link: '.excalidraw-hyperlinkContainer',
  sidebar: '.sidebar',
  statistics: '.exc-stats',
} as const;

export function findPart(container: HTMLElement, part: keyof typeof PARTS): HTMLElement | null {
  return container.querySelector<HTMLElement>(PARTS[part]);
}

/** From an element inside the component or around it. */
export function focusCanvas(near: HTMLElement): void {
  (near.closest<HTMLElement>(PARTS.root) ?? findPart(near, 'root'))?.focus({ preventScroll: true });
}
