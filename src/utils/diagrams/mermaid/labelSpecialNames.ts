import { hasLink, mayNameNodes } from './mermaidSyntax';
import { LABEL, SHOWN_TEXT } from './quoteSpecialLabels';

const NODE = new RegExp(
  String.raw`${SHOWN_TEXT}|((?:[\p{L}\p{M}\p{Nd}_]|[^\p{ASCII}\s])+)(${LABEL}|(?=[[({>]))?`,
  'gmu',
);
/** A node alone on its line. With other signs, it is a sentence. */
const LONE_NODE = /^\s*(?:[\p{L}\p{M}\p{Nd}_]|[^\p{ASCII}\s，。；！？…])+\s*(?:;?$|:::|[[({>])/u;
const SIGN = /[^\p{L}\p{M}\p{Nd}_]/gu;

/** A name can't hold signs such as "（" or "：". One that does becomes the label of its node. */
export function labelSpecialNames(source: string): string {
  const namesNodes = (line: string) => hasLink(line) || (mayNameNodes(line) && LONE_NODE.test(line));
  return source
    .split('\n')
    .map((line) => (namesNodes(line) ? line.replace(NODE, labelNode) : line))
    .join('\n');
}

function labelNode(found: string, name?: string, label?: string): string {
  const id = name?.replace(SIGN, (sign) => `_${sign.codePointAt(0)?.toString(16)}`);
  return !id || id === name ? found : id + (label ?? `["${name}"]`);
}
