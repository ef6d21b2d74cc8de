import { findAll, type HtmlElement, type Maker, type Root } from './dom';
import { countLetters } from './pageParts';

const LISTS = '[role="tablist"], .nav-tabs, .tabbed-labels, .vp-code-group > .tabs';
/** Pages made with Bootstrap often give them no role. */
const NAMED = '[role="tab"], .nav-tabs a[href^="#"]';
const TABS = `${NAMED}, label`;
const NAMED_PANELS = '[role="tabpanel"], .tab-pane';
const PANELS = '[role="tabpanel"], .tabbed-block, .blocks > div';

/** Of several tabs a page shows one. Here all stand below each other, each with its name. */
export function showTabs(root: Root, maker: Maker): void {
  // A list with more than the names of its tabs is one of questions, with their folded answers.
  const lists = findAll(root, LISTS).filter((list) => countLetters(list, TABS) <= 0);
  const tabs = lists.flatMap((list) => findAll(list, NAMED));
  const named = new Map(
    tabs.flatMap((tab) => {
      const { textContent } = tab;
      const names = [
        ...[tab.getAttribute('id'), tab.getAttribute('aria-controls')],
        tab.getAttribute('href')?.replace(/^#/, ''),
      ];
      return names.flatMap((name) =>
        name && textContent?.trim() ? [[name, textContent.trim()] as const] : [],
      );
    }),
  );
  const name = (panel: HtmlElement, words: string | undefined) => {
    if (!words) return;
    const [line, strong] = [maker.createElement('p'), maker.createElement('strong')];
    strong.append(words);
    line.append(strong);
    panel.prepend(line);
  };
  // Many sites name no panel: they follow in the order of their tabs.
  for (const list of lists) {
    const names = findAll(list, TABS);
    const panels = list.parentElement ? findAll(list.parentElement, PANELS) : [];
    const isNamed = panels.some((panel) => panel.matches('[id], [aria-labelledby]'));
    if (isNamed || panels.length === 0 || panels.length !== names.length) continue;
    for (const [index, panel] of panels.entries()) name(panel, names[index]?.textContent?.trim());
    list.remove();
  }
  if (named.size === 0) return;
  for (const panel of findAll(root, NAMED_PANELS)) {
    const names = [panel.getAttribute('aria-labelledby'), panel.getAttribute('id')];
    name(panel, named.get(names[0] ?? '') ?? named.get(names[1] ?? ''));
  }
  for (const list of lists) list.remove();
}
