import { findAll, type Maker, type Root } from './dom';

/** Of several tabs a page shows one. Here all stand below each other, each with its name. */
export function showTabs(root: Root, maker: Maker): void {
  const named = new Map(
    findAll(root, '[role="tab"]').flatMap((tab) => {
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
  for (const list of findAll(root, '[role="tablist"]')) list.remove();
}
