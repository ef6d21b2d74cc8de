import { hasLink } from './mermaidSyntax';
import { LABEL, SHOWN_TEXT } from './quoteSpecialLabels';

const NODE = new RegExp(
  String.raw`${SHOWN_TEXT}|((?:[\p{L}\p{M}\p{Nd}_]|[^\p{ASCII}\s])+)(${LABEL}|(?=[[({>]))?`,
  'gmu',
);
const SIGN = /[^\p{L}\p{M}\p{Nd}_]/gu;

/** A name can't hold signs such as "（" or "：". One that does becomes the label of its node. */
export function labelSpecialNames(source: string): string {
  // A line with half a pair of quotes goes on with the label of another.
  const isWhole = (line: string) => line.split('"').length % 2 === 1;
  return source
    .split('\n')
    .map((line) => (hasLink(line) && isWhole(line) ? line.replace(NODE, labelNode) : line))
    .join('\n');
}

function labelNode(found: string, name?: string, label?: string): string {
  const id = name?.replace(SIGN, (sign) => `_${sign.codePointAt(0)?.toString(16)}`);
  return !id || id === name ? found : id + (label ?? `["${name}"]`);
}
