interface WikiLinkTarget {
  readonly target: string;
  readonly section: string;
  readonly alias: string;
}

/** Reads what stands between the brackets: `target#section|alias`. A section behind the alias counts too. */
export function parseWikiLinkTarget(raw: string): WikiLinkTarget {
  const [link, name] = splitAt(raw, '|');
  const [target, ownSection] = splitAt(link, '#');
  const [alias, section] = ownSection ? [name, ownSection] : splitAt(name, '#');
  return { target, section, alias };
}

function splitAt(text: string, separator: string): readonly [string, string] {
  const at = text.indexOf(separator);
  return at < 0 ? [text.trim(), ''] : [text.slice(0, at).trim(), text.slice(at + 1).trim()];
}

interface FoundWikiLink {
  readonly index: number;
  /** With its brackets. */
  readonly text: string;
  readonly attributes: WikiLinkTarget;
}

/** The wiki links of a text. Embeds (`![[…]]`) and brackets without a target are none. */
export function findWikiLinks(text: string): FoundWikiLink[] {
  if (!text.includes(']]')) return [];
  return [...text.matchAll(/\[\[([^\]\n]+)\]\]/g)]
    .map((match) => ({ index: match.index, text: match[0], attributes: parseWikiLinkTarget(match[1] ?? '') }))
    .filter(({ index, attributes }) => text[index - 1] !== '!' && attributes.target !== '');
}
