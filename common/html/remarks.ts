import { classOf, findAll, type Maker, moveInto, type Root, styleOf } from './dom';

/** The last is how DocBook writes them. Cells hold no quotations. */
const REMARKS = `.admonition, .admonitionblock, .theme-admonition, .custom-block:has(> .custom-block-title), .markdown-alert, .notecard,
  :is([class="NOTE"], [class="TIP"], [class="IMPORTANT"], [class="WARNING"], [class="CAUTION"]):has(> p),
  div:is(.note, .tip, .important, .warning, .caution)[style^="margin-left"]`;
/** So sites name a whole text, too. The core's parser takes these for the names in capitals. */
const TEXT = /^(?:note|tip|important|warning|caution)$/;

/** Manuals put a warning into a box. In a note, a quotation stands out as much. */
export function frameRemarks(root: Root, maker: Maker): void {
  for (const remark of findAll(root, REMARKS)) {
    const isText = TEXT.test(classOf(remark)) && !styleOf(remark).startsWith('margin-left');
    if (isText || remark.closest('td, th, blockquote')) continue;
    for (const icon of findAll(remark, 'img[alt^="["]')) icon.remove();
    // Drawn, or of a font, an icon has no text but its name.
    for (const icon of findAll(remark, '.icon > :is(i[title], img[alt])'))
      icon.replaceWith(icon.getAttribute('title') ?? icon.getAttribute('alt') ?? '');
    const quote = maker.createElement('blockquote');
    moveInto(quote, remark);
    remark.replaceWith(quote);
  }
}
