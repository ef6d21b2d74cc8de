/** What stands between the brackets. Without closing brackets the match still takes the text, so none is read twice. */
const WIKI_LINK = /\[\[([^\]\n]+)(\]\])?/g;

/** First match wins, so a fence is code as a whole, whatever stands in it. */
const CODE = /```.*?```|~~~.*?~~~|`[^`\n]+`/gs;

/** `render` is given the text between the brackets: "title#section|alias". */
export function replaceWikiLinks(text: string, render: (inner: string) => string): string {
  return text.replace(WIKI_LINK, (link, inner: string, closing?: string) => (closing ? render(inner) : link));
}

/** The titles that a note links to, in order and with repeats. Links to a section of the note itself have none. */
export function extractWikiLinkTargets(content: unknown): string[] {
  if (typeof content !== 'string' || !content.includes('[')) return [];
  const targets: string[] = [];
  // Editors escape brackets in text that they don't know to be a link.
  replaceWikiLinks(blankOutCode(content).replace(/\\([[\]])/g, '$1'), (inner) => {
    const target = readTarget(inner);
    if (target) targets.push(target);
    return '';
  });
  return targets;
}

/** Puts spaces in the place of code, so that nothing in it is taken for a link. Every other character keeps its place. */
export function blankOutCode(text: string): string {
  return text.replace(CODE, (code) => ' '.repeat(code.length));
}

function readTarget(inner: string): string {
  return inner.replace(/[|#].*$/s, '').trim();
}
