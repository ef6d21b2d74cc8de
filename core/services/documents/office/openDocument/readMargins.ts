import { attr, descendants, elementChildren, type XmlDocument, type XmlElement } from '../../../../utils/xml';
import { type ImageBudget, type Margins, PAGE_SIGN } from '../../textUtils';
import { odfInline } from './odfInline';

/** The headers and footers of an OpenDocument text, which stand with its kinds of pages, among the styles. Their pictures aren't shown. */
export function readMargins(content: XmlDocument, styles: XmlDocument | null, budget: ImageBudget): Margins {
  const pages = findPages(content, styles);
  const pictures = new Set<string | null>();
  const read = (kind: string) =>
    [kind, `${kind}-first`, `${kind}-left`]
      .flatMap((name) => pages.flatMap((page) => descendants(page, name)))
      .filter((margin) => attr(margin, 'display') !== 'false')
      // Those of slides.
      .concat(descendants(content, `${kind}-decl`))
      .map((margin) => {
        for (const picture of descendants(margin, 'image')) pictures.add(attr(picture, 'href'));
        return readMargin(margin);
      })
      .join('\n');
  const margins = { headers: read('header'), footers: read('footer') };
  budget.skipped += pictures.size;
  return margins;
}

/** Templates bring more kinds of pages than a text has. It begins with the first, unless a paragraph names another. */
function findPages(content: XmlDocument, styles: XmlDocument | null): XmlElement[] {
  const pages = descendants(styles, 'master-page');
  const paragraphs = [content, styles].flatMap((document) => descendants(document, 'style'));
  const named = new Set([
    ...paragraphs.map((style) => attr(style, 'master-page-name')),
    ...pages.map((page) => attr(page, 'next-style-name')),
  ]);
  return pages.filter((page, index) => index === 0 || named.has(attr(page, 'name')));
}

function readMargin(margin: XmlElement): string {
  for (const name of ['page-number', 'page-count'])
    for (const field of descendants(margin, name)) field.textContent = PAGE_SIGN;
  for (const row of descendants(margin, 'table-row')) {
    const cells = elementChildren(row).map((cell) => odfInline(cell).replace(/\s+/g, ' '));
    row.textContent = `\n${cells.join('\t')}\n`;
  }
  return odfInline(margin);
}
