import { hasLink, isFlowchart, isIdentifier, mayNameNodes, mermaidDiagramType } from './mermaidSyntax';
import { normalizeSubgraphs } from './normalizeSubgraphs';
import { sanitizeStyleStatement } from './sanitizeStyleStatement';

/** The only name of an entity that stops the parser. */
const ER_RESERVED_WORD = /(?<=^|[\s|{}])CLASS(?=[\s{|]|$)/g;

/** In a label a keyword is a word like any other. Patterns that begin with this pass over labels. */
const LABEL = String.raw`"[^"\n]*"|\[(?:"[^"\n]*"|[^\]"\n])*\]|\|[^|\n]*\|`;
const KEYWORD_AS_NODE = new RegExp(
  String.raw`${LABEL}|\((?:[^()\n]|\([^()\n]*\))*\)|\{[^{}\n]*\}|(?<!\w-)\b(?=(?:class|graph|flowchart|end|subgraph|style|click|direction|linkStyle|classDef)[[({])`,
  'g',
);
const INLINE_STATEMENT = new RegExp(
  String.raw`${LABEL}|(?<=\S)( *\b(?=(?:linkStyle|classDef) )| +(?=class +[\w,-]+ +[\w-]+ *(?:;|$)|style +[\w-]+ +[\w-]+ *:))`,
  'gm',
);
const NODE_LABEL = /"[^"\n]*"|\|[^|\n]*\||(?<=[\p{L}\p{N}_])(\[[^[\]\n]*\]|\([^()\n]*\)|\{[^{}\n]*\})/gu;

/** Mends the usual faults of Mermaid written by hand or by a model, which would stop the parser. */
export function cleanMermaidSource(source: string): string {
  const plain = normalizeMermaidWhitespace(stripCodeFence(source.replaceAll('\r', '')));
  const type = mermaidDiagramType(plain);
  const named = isFlowchart(type) ? renameKeywordNodeIds(plain) : plain;
  let text = splitInlineStatements(spaceClassBodies(named));
  if (isFlowchart(type)) text = normalizeSubgraphs(quoteSpecialLabels(text));
  if (type === 'erdiagram') text = text.replace(ER_RESERVED_WORD, '$&_');

  const [header = '', ...body] = text.split('\n').filter((line) => line.trim() !== '');
  const kept = body.filter((line) => isUnderstood(line, type)).map(sanitizeStyleStatement);
  return [header, ...kept.filter((line) => line !== '')].join('\n');
}

function stripCodeFence(source: string): string {
  return source
    .trim()
    .replace(/^```(?:mermaid)?[^\S\n]*\n/i, '')
    .replace(/\n\s*```$/, '')
    .trim();
}

function normalizeMermaidWhitespace(source: string): string {
  return source.replace(/[\t\u3000]/g, '  ');
}

function renameKeywordNodeIds(source: string): string {
  const subgraph = /^( *subgraph) *(?=[[({])/;
  return source
    .split('\n')
    .map((line) =>
      subgraph.test(line)
        ? line.replace(subgraph, '$1 ')
        : line.replace(KEYWORD_AS_NODE, (label) => label || '_'),
    )
    .join('\n');
}

function spaceClassBodies(source: string): string {
  return source.replace(/\b(class +[^\s{]+)\{/g, '$1 {');
}

function splitInlineStatements(source: string): string {
  return source.replace(INLINE_STATEMENT, (found, gap?: string) => (gap === undefined ? found : '\n'));
}

function quoteSpecialLabels(source: string): string {
  return source
    .replace(NODE_LABEL, (found, label?: string) => (label ? quoteNodeLabel(label) : found))
    .replace(/(-{2,}>?)\|([^|"\n]*)\|/g, (found, link: string, label: string) =>
      /[():;\u4e00-\u9fa5]/.test(label) ? `${link}|"${label.trim()}"|` : found,
    );
}

/** The label comes with its brackets. */
function quoteNodeLabel(label: string): string {
  const text = label.slice(1, -1).trim();
  // `[(…)]` and `([…])` are shapes, a cylinder and a pill: their inner brackets are no part of the text.
  if (/^(?:\[\([^()]*\)\]|\(\[.*\]\))$/.test(label))
    return `${label.at(0)}${quoteNodeLabel(text)}${label.at(-1)}`;
  return /[():;]/.test(text) && !text.includes('"') ? `${label.at(0)}"${text}"${label.at(-1)}` : label;
}

function isUnderstood(line: string, type: string): boolean {
  const text = line.trim();
  if (!isFlowchart(type)) return !/^linkStyle/i.test(text);
  return !mayNameNodes(text) || hasLink(text) || /[[\](){}<>]|:::/.test(text) || isIdentifier(text);
}
