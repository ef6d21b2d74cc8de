/** For text between the tags of XML: quotes stay, so it must not go into an attribute. */
export function escapeTextBetweenTags(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
}
