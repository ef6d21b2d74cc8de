/** The page has given each card of an attachment a link to its number, as only the bundle knows the files' names. */
export function replaceCardLinks(html: string, links: ReadonlyMap<string, string>): string {
  return html.replace(/zezar-attachment:\/\/(\d+)/g, (placeholder, id) => links.get(id) ?? placeholder);
}

/** For paper, where no link leads anywhere. */
export function removeCardLinks(html: string): string {
  return html.replace(/\s+href=(["'])zezar-attachment:\/\/\d+\1/gi, '');
}
