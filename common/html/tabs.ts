import { findAll, type HtmlElement, type Maker, type Root } from './dom';
import { countLetters } from './pageParts';

/** Pages made with Bootstrap often give them no role. In what browsers copy or save, the address of the page stands before the "#". */
const LINKS = ':is(.nav-tabs, .nav-pills) a[href*="#"]:not([role="tab"])';
const LISTS = '[role="tablist"], .nav-tabs, .nav-pills, .tabbed-labels, .vp-code-group > .tabs';
const NAMED = `[role="tab"], ${LINKS}`;
const TABS = `${NAMED}, label`;
const NAMED_PANELS = '[role="tabpanel"], .tab-pane';
const PANELS = '[role="tabpanel"], .tabbed-block, .blocks > div';

/** Of several tabs a page shows one. Here all stand below each other, each with its name. */
export function showTabs(root: Root, maker: Maker): void {
  const places = findAll(root, NAMED_PANELS).map((panel) => panel.getAttribute('id'));
  const leadsElsewhere = (link: HtmlElement) => !places.includes(findPlace(link));
  const lists = findAll(root, LISTS).filter((list) => {
    const links = findAll(list, LINKS);
    // A list with more than the names of its tabs is one of questions, with their folded answers.
    return countLetters(list, TABS) <= 0 && (links.length === 0 || !links.every(leadsElsewhere));
  });
  const tabs = lists.flatMap((list) => findAll(list, NAMED));
  const named = new Map(
    tabs.flatMap((tab) => {
      const { textContent } = tab;
      const names = [tab.getAttribute('id'), tab.getAttribute('aria-controls'), findPlace(tab)];
      return names.flatMap((name) =>
        name && textContent?.trim() ? [[name, textContent.trim()] as const] : [],
      );
    }),
  );
  const name = (panel: HtmlElement, words: string | undefined) => {
    if (!words || panel.querySelector('h1, h2, h3, h4, h5, h6')?.textContent?.trim() === words) return;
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

function findPlace(link: HtmlElement): string {
  return (link.getAttribute('href') ?? '').replace(/^.*#/, '');
}
