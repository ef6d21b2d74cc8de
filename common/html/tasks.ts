import { findAll, type HtmlElement, type Maker, type Root } from './dom';

const DRAWN = 'li > :is(.checkbox-on, .checkbox-off):empty';
const NAMED = '[role="checkbox"], [aria-roledescription="checkbox"]';
const WORD = /[\p{L}\p{N}]/u;

/** Many editors draw the box of a task themselves, and some tell its state only by a style. Here it becomes a field. */
export function restoreTasks(root: Root, maker: Maker): void {
  const addBox = (item: HtmlElement, isTicked: boolean) => {
    const box = maker.createElement('input');
    box.setAttribute('type', 'checkbox');
    if (isTicked) box.setAttribute('checked', '');
    item.prepend(box);
  };
  for (const drawn of findAll(root, DRAWN)) {
    if (drawn.parentElement) addBox(drawn.parentElement, drawn.matches('.checkbox-on'));
    drawn.remove();
  }
  for (const item of findAll(root, 'li[style*="-checked:"]')) {
    addBox(item, /-checked:\s*true/.test(item.getAttribute('style') ?? ''));
  }
  for (const item of new Set(findAll(root, NAMED).map((box) => box.closest('li')))) {
    if (!item) continue;
    const boxes = findAll(item, NAMED).filter((box) => box.closest('li') === item);
    const [box = boxes[0]] = item.matches(NAMED) ? [item] : [];
    if (!box) continue;
    // One that isn't a field can hold the words of the item.
    for (const drawn of boxes) if (!WORD.test(drawn.textContent ?? '')) drawn.remove();
    for (const part of [item, ...boxes]) part.removeAttribute('role');
    addBox(item, box.getAttribute('aria-checked') === 'true');
  }
}
