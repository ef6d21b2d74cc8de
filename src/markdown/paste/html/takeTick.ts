/** Whether the box of a list item is ticked. It is taken out of the item. Nothing for an item without one. */
export function takeTick(item: Element): boolean | undefined {
  const box = [...item.querySelectorAll('input[type="checkbox"]')].find((one) => one.closest('li') === item);
  box?.remove();
  return box?.hasAttribute('checked');
}
