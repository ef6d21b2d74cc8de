/** What a text on a whiteboard says. Its `text` also has the breaks with which that fits into a shape. */
export function writtenText({ text, originalText }: Readonly<Record<string, unknown>>): string {
  const written = originalText || text;
  return typeof written === 'string' ? written : '';
}
