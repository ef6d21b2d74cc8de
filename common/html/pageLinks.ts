import { findAll, type Root, unwrap } from './dom';

/** All but the first two lead from page to page of a manual. */
const TOOLS = `.mw-editsection, .mw-cite-backlink, .navheader, .navfooter,
  :is(p, tr):has(> a[accesskey="u"], > td > a[accesskey="u"])`;
const HEADING = ':is(h1, h2, h3, h4, h5, h6, dt)';
const SELF_LINKS = `${HEADING} > a[href*="#"], ${HEADING} > span > a[href*="#"]`;
const BESIDE_HEADING = ':is(h1, h2, h3, h4, h5, h6) + :is(a, span, div)';
const EDIT = /^\s*\[?(?:(?:播报|编辑|讨论|edit|edit source)\s*)+\]?\s*$/i;
/** Beside a caption or a footnote, such a sign leads to where it stands itself, or back to the words above. */
const WAY_BACK = /^\s*(?:[¶#^↑]|[↩⤴]\ufe0e?(?:\^?\d+)?)\s*$/;
/** Such a link shows a sign, often of a font of the page's own. */
const WORD = /[\p{L}\p{N}]/u;
/** Word processors link each line of their contents, and everybody the marks of notes. */
export const OF_NOTES =
  'sup a[href^="#"], a:has(> sup)[href^="#"], a:is([href^="#_Toc"], [href^="#_ftn"], [href^="#_edn"], [href^="#_Ref"])';

/** Where nobody knows the address of the page, these lead nowhere. */
export function unlinkPlaces(root: Root): void {
  for (const link of findAll(root, OF_NOTES)) unwrap(link);
}

/** Links of a heading or a caption to itself, to its line in the contents, or to where it can be changed. Some make all of its words one. */
export function removeHeadingTools(root: Root): void {
  for (const tool of findAll(root, TOOLS)) tool.remove();
  for (const tool of findAll(root, BESIDE_HEADING)) if (EDIT.test(tool.textContent ?? '')) tool.remove();
  // In a table, such a sign is a change of rank, and as code one of a language.
  for (const link of findAll(root, 'a[href*="#"]:not(td *, code *, :has(code))'))
    if (WAY_BACK.test(link.textContent ?? '')) link.remove();
  for (const link of findAll(root, SELF_LINKS)) {
    if (!WORD.test(link.textContent ?? '') && !link.querySelector('img')) link.remove();
    const place = `#${link.closest('[id]')?.getAttribute('id')}`;
    if (link.matches('.toc-backref') || link.getAttribute('href') === place) unwrap(link);
  }
}
