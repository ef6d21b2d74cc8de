import { findAll, type Maker, type Root } from './dom';
import { countLetters } from './pageParts';

/** Of several tabs a page shows one. Here all stand below each other, each with its name. */
export function showTabs(root: Root, maker: Maker): void {
  // A list with more than the names of its tabs is one of questions, with their folded answers.
  const lists = findAll(root, '[role="tablist"]').filter((list) => countLetters(list, '[role="tab"]') <= 0);
  const tabs = lists.flatMap((list) => findAll(list, '[role="tab"]'));
  const named = new Map(
    tabs.flatMap((tab) => {
      const { textContent } = tab;
      const names = [tab.getAttribute('id'), tab.getAttribute('aria-controls')];
      return names.flatMap((name) =>
        name && textContent?.trim() ? [[name, textContent.trim()] as const] : [],
      );
    }),
  );
  if (named.size === 0) return;
  for (const panel of findAll(root, '[role="tabpanel"]')) {
    const words =
      named.get(panel.getAttribute('aria-labelledby') ?? '') ?? named.get(panel.getAttribute('id') ?? '');
    if (!words) continue;
    const line = maker.createElement('p');
    const name = maker.createElement('strong');
    name.append(words);
    line.append(name);
    panel.prepend(line);
  }
  for (const list of lists) list.remove();
}
