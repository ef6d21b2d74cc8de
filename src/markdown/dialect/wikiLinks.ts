export interface WikiLink {
  /** The title of a note. */
  readonly target: string;
  readonly section: string;
  readonly display: string;
}

/** Reads what stands between the brackets: `target#section|alias`. A section behind the alias counts too. */
export function parseWikiLink(inner: string): WikiLink {
  const [link = '', name = ''] = inner.split('|');
  const [target, ownSection] = splitSection(link);
  const [alias, aliasSection] = ownSection ? [name.trim(), ''] : splitSection(name);
  const section = ownSection || aliasSection;
  return { target, section, display: alias || target || section };
}

function splitSection(text: string): readonly [string, string] {
  const hash = text.indexOf('#');
  return hash < 0 ? [text.trim(), ''] : [text.slice(0, hash).trim(), text.slice(hash + 1).trim()];
}
