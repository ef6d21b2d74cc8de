/** A file or a link dropped where nobody takes it would be shown by the browser in place of the page. */
export function guardDrops(): void {
  const refuse = (event: DragEvent) => {
    const { dataTransfer, target, defaultPrevented } = event;
    if (defaultPrevented || !dataTransfer || isTakenByBrowser(dataTransfer, target)) return;
    event.preventDefault();
    dataTransfer.dropEffect = 'none';
  };
  addEventListener('dragenter', askAtOnce);
  addEventListener('dragover', refuse);
  addEventListener('drop', refuse);
}

/**
 * When the pointer reaches another element, the browser asks by `dragenter` alone, and a quick drop comes before the
 * first `dragover`, to which everybody who takes drops answers. So that is asked now.
 */
function askAtOnce(event: DragEvent): void {
  if (!event.defaultPrevented && event.target?.dispatchEvent(new DragEvent('dragover', event)) === false) {
    event.preventDefault();
  }
}

/** Files by their own fields, everything else by whatever holds text. */
function isTakenByBrowser({ types }: DataTransfer, target: EventTarget | null): boolean {
  if (types.includes('Files')) return target instanceof HTMLInputElement && target.type === 'file';
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));
}
