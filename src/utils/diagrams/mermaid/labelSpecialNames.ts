import { hasLink, isListOfNodes, mayNameNodes } from './mermaidSyntax';
import { LABEL, SHOWN_TEXT } from './quoteSpecialLabels';

const NODE = new RegExp(
  String.raw`${SHOWN_TEXT}|((?:[\p{L}\p{M}\p{Nd}_]|[^\p{ASCII}\s])+)(${LABEL}|(?=[[({>]))?`,
  'gmu',
);
/** A node alone on its line. With other signs, it is a sentence. */
const LONE_NODE = /^\s*(?:[\p{L}\p{M}\p{Nd}_]|[^\p{ASCII}\s，。；！？…])+\s*(?:;?$|:::|[[({>])/u;
const SIGN = /[^\p{L}\p{M}\p{Nd}_]/gu;
/** What no name that stands alone on its line has: the marks of a sentence, and those of shapes and classes. */
const SENTENCE_OR_SHAPE = /[，。；！？…]|[,;:!?]\s|[.,:!?]$|[[\](){}<>]|:::/;
/** Longer lines are prose. */
const MOST_WORDS = 4;

/** A name can't hold signs such as "（" or "：". One that does becomes the label of its node. */
export function labelSpecialNames(source: string): string {
  const namesNodes = (line: string) => hasLink(line) || (mayNameNodes(line) && LONE_NODE.test(line));
  return source
    .split('\n')
    .map((line) => (namesNodes(line) ? line.replace(NODE, labelNode) : labelPhrases(line)))
    .join('\n');
}

/** For nodes without a shape whose names are several words. */
function labelPhrases(line: string): string {
  const text = line.trim().replace(/;$/, '');
  if (!mayNameNodes(line) || isListOfNodes(text) || SENTENCE_OR_SHAPE.test(text)) return line;
  const phrases = text.split('&').map((phrase) => phrase.trim().replaceAll('"', "'"));
  const isProse = phrases.some((phrase) => phrase === '' || phrase.split(/\s+/).length > MOST_WORDS);
  return isProse ? line : phrases.map((phrase) => labelNode(phrase, phrase)).join(' & ');
}

function labelNode(found: string, name?: string, label?: string): string {
  const id = name?.replace(SIGN, (sign) => `_${sign.codePointAt(0)?.toString(16)}`);
  return !id || id === name ? found : id + (label ?? `["${name}"]`);
}
