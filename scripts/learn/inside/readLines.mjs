/*
 * Turns marked pages into lines that say whether a reader wants them. Each page is loaded in jsdom
 * and prepared with the clipper's own steps, and each line then takes its answer from a mark in
 * the page. `learn.mjs` bundles this module and gets `measure` and `judge` from it too.
 */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { JSDOM, VirtualConsole } from 'jsdom';
import { settleHtml } from '../../../common/html/settleHtml';
import { drawIn } from '../../../core/services/clipper/page/drawIn';
import { judge, measure } from '../../../core/services/clipper/page/findText';
import { removeServiceForms } from '../../../core/services/clipper/page/forms';
import { outline } from '../../../core/services/clipper/page/outline';
import { readLines } from '../../../core/services/clipper/page/signs';
import { sites } from '../../compare/inside/sites.mjs';

export { judge, measure };

const SITES_OF_EACH = 5;
const MARKED = '[data-keep], [data-drop], [data-unsure]';

/** The marked lines of all pages in these folders, and of those that are compared. */
export function readPages(folders) {
  // The file name alone stands for the page later, so pages of the same name in two folders would
  // count as one.
  const pages = folders.flatMap((folder) =>
    readdirSync(folder).map((name) => ({ name, html: readFileSync(path.join(folder, name), 'utf8') })),
  );
  // The latter stand for many sites each. Their words are drawn at random, and say nothing.
  const drawn = sites.flatMap(readMarkedLines).map((line) => ({ ...line, isDrawn: true }));
  // The copies give these lines five times the weight in the trees. They keep their page name, so
  // `inParts` never splits them.
  return [...pages.flatMap(readMarkedLines), ...Array.from({ length: SITES_OF_EACH }, () => drawn).flat()];
}

/** As a clip finds them. */
function readMarkedLines({ name, html }) {
  const url = /^<!-- (\S+) -->/.exec(html)?.[1] ?? 'https://example.org/a/b.html';
  const { window } = new JSDOM(html, { url, virtualConsole: new VirtualConsole() });
  const { document } = window;
  settleHtml(document, { document, draw: drawIn(window), base: document.baseURI });
  removeServiceForms(document);
  const title = document.querySelector('title')?.textContent ?? '';
  return readLines(outline(document.body), title, url).flatMap((line) => {
    const { element } = line.block;
    // The nearest mark at or above the element wins; failing that, the first one inside it speaks
    // for the whole line.
    const mark = element.closest(MARKED) ?? element.querySelector(MARKED);
    if (!mark || mark.hasAttribute('data-unsure')) return [];
    const { signs, names, words, labels } = line;
    return [{ page: name, isKept: mark.hasAttribute('data-keep'), signs, names, words, labels }];
  });
}
