/** Whether the box of a list item is ticked. It is taken out of the item. Nothing for an item without one. */
export function takeTick(item: Element): boolean | undefined {
  const box = item.querySelector('input[type="checkbox"]');
  if (!box || box.closest('li') !== item) return undefined;
  box.remove();
  return box.hasAttribute('checked');
}
