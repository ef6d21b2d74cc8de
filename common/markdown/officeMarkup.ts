const OFFICE =
  /<html\s[^<>]*urn:schemas-microsoft-com:office|<meta\s+name=["']?generator["']?\s+content=["']?(?:microsoft|wps|libreoffice|openoffice)/i;

/** Office and notes programs name the colour once more in a property of their own. Any other ground may be the page's. */
export const HIGHLIGHTED = /-highlight:\s*(?!none|transparent|auto)\w/i;

/**
 * Whether an Office program wrote the HTML. Pictures that it names are read from the disk only then, so a page that merely
 * speaks of such markup doesn't count.
 */
export function isOfficeMarkup(html: string): boolean {
  return OFFICE.test(html);
}
