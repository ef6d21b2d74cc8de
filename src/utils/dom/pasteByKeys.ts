import { findBridge } from '../../api/bridge';

/**
 * Gives an element the keyboard and pastes there, with all that the keys bring. A browser that only shows the page can't be
 * told to: there it is what pages may read.
 */
export async function pasteByKeys(
  target: HTMLElement,
  read = () => navigator.clipboard.read(),
): Promise<void> {
  target.focus();
  if (findBridge()?.system?.paste()) return;
  const clipboardData = new DataTransfer();
  for (const item of await read()) {
    for (const type of item.types) {
      const blob = await item.getType(type);
      if (type.startsWith('text/')) clipboardData.setData(type, await blob.text());
      else clipboardData.items.add(new File([blob], 'image.png', { type }));
    }
  }
  const isLeft = target.dispatchEvent(
    new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
  );
  // Only the browser's own paste writes into a text field.
  if (isLeft && target.matches('input, textarea')) {
    document.execCommand('insertText', false, clipboardData.getData('text/plain'));
  }
}
