/** What stands between the brackets of a wiki link that the page shows. It has that of its own where it is more than a title. */
export function readLinkText({ dataset }: HTMLElement): string {
  const { wikiText, wikiTarget = '', wikiSection } = dataset;
  return wikiText || (wikiSection ? `${wikiTarget}#${wikiSection}` : wikiTarget);
}
