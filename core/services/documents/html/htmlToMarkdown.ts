import { listSources } from '../../../../common/html/pictures';
import { BLOCK_RULES } from '../../htmlToMarkdown/blockRules';
import { convertByRules } from '../../htmlToMarkdown/convertByRules';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { createInlineRules } from '../../htmlToMarkdown/inlineRules';
import { MATH_RULE } from '../../htmlToMarkdown/mathRule';
import { showBoxes } from '../textUtils';
import type { Converted, WithBudget } from '../types';
import { FOLDER, type PageFinder } from './frames';
import { HeldImages } from './HeldImages';
import { type ImageResolver, isReadyImage, localImage } from './images';
import { pagesIn } from './localPages';
import { readPage } from './page';
import { createTableRules } from './tableRules';

export interface HtmlOptions extends WithBudget {
  /** Where the page's images and the pages of its frames lie on the disk. */
  readonly baseDir?: string;
  /** Asked first, for the images of an archive. */
  readonly resolveImage?: ImageResolver;
  /** The pages of an archive, and the address of the one that is read. */
  readonly inner?: { readonly findPage: PageFinder; readonly base: string };
  /** Whether a long page may be cut down to its article; it may, unless this is false. */
  readonly preferArticle?: boolean;
}

export async function htmlToMarkdown(html: string, options: HtmlOptions): Promise<Required<Converted>> {
  const held = new HeldImages();
  const { findPage, base } = options.inner ?? { findPage: pagesIn(options.baseDir), base: FOLDER };
  const findHeldPage = async (address: string) => {
    const page = await findPage(address);
    return page && { ...page, html: held.hold(page.html) };
  };
  const page = { html: held.hold(html), base };
  const { title, root } = await readPage(page, options.preferArticle ?? true, findHeldPage);
  await resolveImages(root, options, held);
  unlinkLocalTargets(root);

  const { default: Library } = await import('turndown');
  // Tags that no rule knows, such as the `o:p` of word processors, leave only their content.
  const rules = [...BLOCK_RULES, MATH_RULE, ...createInlineRules(undefined), ...createTableRules()];
  const markdown = showBoxes(convertByRules(Library, rules, root.innerHTML));
  return { title, markdown: held.release(markdown) };
}

/** One after the other: the budget goes to those that come first. */
async function resolveImages(root: HtmlElement, options: HtmlOptions, held: HeldImages): Promise<void> {
  for (const image of Array.from(root.querySelectorAll('img'))) {
    const sources = listSources(image);
    const address = (await findSaved(sources, options)) || sources.find(isReadyImage);
    if (address) image.setAttribute('src', held.hold(address));
    else if (!image.hasAttribute('src')) image.remove();
    else image.replaceWith(options.budget.leaveOut());
  }
}

/** What came with the page. */
async function findSaved(sources: readonly string[], { resolveImage, baseDir, budget }: HtmlOptions) {
  for (const source of sources) {
    const address = (await resolveImage?.(source)) || (await localImage(source, baseDir, budget));
    if (address) return address;
  }
  return undefined;
}

/** From a note they would lead nowhere. Nor would a "#": its anchor does not reach the Markdown. */
function unlinkLocalTargets(root: HtmlElement): void {
  for (const link of Array.from(root.querySelectorAll('a'))) {
    if (!/^(https?:|mailto:)/i.test(link.getAttribute('href') ?? '')) link.removeAttribute('href');
  }
}
