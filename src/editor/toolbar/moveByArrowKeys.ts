import type { KeyboardEvent } from 'react';

const TARGETS: Readonly<Record<string, (current: number, count: number) => number>> = {
  ArrowLeft: (current, count) => (current - 1 + count) % count,
  ArrowRight: (current, count) => (current + 1) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

/** Goes from button to button. */
export function moveByArrowKeys(event: KeyboardEvent<HTMLElement>): void {
  const findTarget = TARGETS[event.key];
  if (!findTarget || !isInside(event) || event.altKey || event.ctrlKey || event.metaKey) return;
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')].filter(
    (button) => !button.closest('[aria-hidden=true]'),
  );
  const current = buttons.indexOf(document.activeElement as HTMLElement);
  if (current === -1) return;
  event.preventDefault();
  buttons[findTarget(current, buttons.length)]?.focus();
}

/** React also tells of what happens in the menus and dialogs that the tools have opened. */
function isInside({ currentTarget, target }: KeyboardEvent<HTMLElement>): boolean {
  return target instanceof Node && currentTarget.contains(target);
}
