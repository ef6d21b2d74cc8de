const BOX = 'input[type="checkbox"], [role="checkbox"], [aria-roledescription="checkbox"]';
const WORD = /[\p{L}\p{N}]/u;

/** Whether the box of a list item is ticked. It is taken out of the item. Nothing for an item without one. */
export function takeTick(item: Element): boolean | undefined {
  const boxes = [...item.querySelectorAll(BOX)].filter((box) => box.closest('li') === item);
  const box = item.matches(BOX) ? item : boxes[0];
  // One that isn't a field can hold the words of the item.
  for (const drawn of boxes) if (!WORD.test(drawn.textContent)) drawn.remove();
  return box && isTicked(box);
}

/** What stands for a box that is no list item's. */
export function boxText(box: Element): string {
  return isTicked(box) ? '☑ ' : '☐ ';
}

function isTicked(box: Element): boolean {
  return box.localName === 'input'
    ? box.hasAttribute('checked')
    : box.getAttribute('aria-checked') === 'true';
}
