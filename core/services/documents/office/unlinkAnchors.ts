/**
 * Leaves only the text of footnote marks and other links within a document. Their anchors do not reach the Markdown,
 * and the preview would show such a link as its source.
 */
export function unlinkAnchors(html: string): string {
  return html.replace(/(<a(?:\s[^<>]*?)?)\shref=(?:"#[^"]*"|'#[^']*')/gi, '$1');
}
