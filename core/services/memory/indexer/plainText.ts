import { removeTags } from '../../../../common/markdown/htmlTags';

/** A note's words without pictures and markup. For the models to read; no page ever shows it as HTML. */
export function toPlainText(text: string): string {
  const written = text
    // What begins and never ends is passed in one step. Searched anew from each "![", it would hold the core for seconds.
    .replace(/!\[[^\]]*(?:\]\([^)]*(\))?)?/g, (found, end?: string) => (end ? ' ' : found))
    .replace(/data:[\w.+-]+\/[\w.+-]+;base64,[a-z0-9+/=]+/gi, ' ')
    .replace(/<(script|style)\b[\s\S]*?<\/\1>/gi, ' ');
  return removeTags(written)
    .replace(/&nbsp;/g, ' ')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&amp;/g, '&')
    .replace(/[ \t]+/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
