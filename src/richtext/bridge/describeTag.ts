import { CALLOUT_LOOKS } from '../../markdown/dialect/calloutTypes';

const TAG = /^\[!(\w+)\](?:[-+](?!\S))? ?/;

interface DescribedTag {
  readonly tag: string;
  readonly words: string;
}

/** Where no box is drawn around it, a callout begins with its sign, and with its name unless it has a title. */
export function describeTag(text: string, goesOn: boolean): DescribedTag | undefined {
  const [tag = '', type = ''] = TAG.exec(text) ?? [];
  const look = CALLOUT_LOOKS.get(type.toLowerCase());
  if (!look) return undefined;
  const hasTitle = goesOn || text.length > tag.length;
  return { tag, words: hasTitle ? `${look.icon} ` : `${look.icon} ${look.label}` };
}
