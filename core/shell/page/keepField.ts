/** The two events by which a field and its frame lose the keyboard. */
const SAME_MOMENT_MS = 100;

/**
 * Once the page around it has had the keyboard, the browser gives it back to the frame, but not to the field in which the user was
 * writing there.
 */
export function keepField(): void {
  let field: EventTarget | null = null;
  let leftAt = 0;
  let isPressed = false;
  addEventListener('focusin', ({ target }) => {
    field = target;
  });
  addEventListener('focusout', ({ timeStamp }) => {
    leftAt = timeStamp;
  });
  addEventListener('blur', ({ timeStamp }) => {
    const hadKeyboard = document.activeElement === field || timeStamp - leftAt < SAME_MOMENT_MS;
    if (!hadKeyboard) field = null;
  });
  addEventListener('focus', () => {
    const isFree = document.activeElement === document.body && !isPressed;
    if (isFree && field instanceof HTMLElement) field.focus({ preventScroll: true });
  });
  const follow = ({ type }: PointerEvent) => {
    isPressed = type === 'pointerdown';
  };
  for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const)
    addEventListener(type, follow, true);
}
