import { labelSpecialNames } from './labelSpecialNames';
import { hasLink, isFlowchart, isListOfNodes, mayNameNodes, mermaidDiagramType } from './mermaidSyntax';
import { normalizeSubgraphs } from './normalizeSubgraphs';
import { quoteSpecialLabels } from './quoteSpecialLabels';
import { sanitizeStyleStatement } from './sanitizeStyleStatement';

/** Settings and remarks may stand before a diagram. */
const PREAMBLE = /^(?:---[^\S\n]*\n[\s\S]*?\n---[^\S\n]*\n|%%[^\n]*\n|[^\S\n]*\n)*/;

/** The only name of an entity that stops the parser. */
const ER_RESERVED_WORD = /"[^"\n]*"|(?<=^|[\s|{}])CLASS(?=[\s{|]|$)/gm;

/** In the others a line may well begin with "style" and be a text. */
const HAS_STYLES = /^(?:flowchart|graph|class|state|er|requirement|block)/;

/** In a label a keyword is a word like any other. Patterns that begin with this pass over labels. */
const LABEL = String.raw`"[^"\n]*"|(?<!\[)\[(?:"[^"\n]*"|[^\]"\n])*\]|\|[^|\n]*\|`;
const KEYWORD_AS_NODE = new RegExp(
  String.raw`${LABEL}|\((?:[^()\n]|\([^()\n]*\))*\)|\{[^{}\n]*\}|(?<!\w-)\b(?=(?:class|graph|flowchart|end|subgraph|style|click|direction|linkStyle|classDef)[[({])`,
  'g',
);
/** Behind a statement the parser knows no remarks. */
const REMARK = new RegExp(
  String.raw`${LABEL}|\([^()\n]*\)|\{[^{}\n]*\}|(?<=\S)([^\S\n]+%%(?![^\n]*(?:--|==|-\.|~~~))[^\n]*)`,
  'g',
);
const INLINE_STATEMENT = new RegExp(
  String.raw`${LABEL}|(?<=\S)( *\b(?=(?:linkStyle|classDef) )| +(?=class +[\w,-]+ +[\w-]+ *(?:;|$)|style +[\w-]+ +[\w-]+ *:))`,
  'gm',
);

/** A label may go on over several lines, which are no statements. Until the others are mended, this holds them together. */
const LINE_BREAK = '\ue000';
const QUOTED_LABEL = /(?<=(?:[[({|>/\\]|--|==|-\.)[^\S\n]*)"[^"]*"(?=[^\S\n]*(?:[\])}|/\\]|--|==|\.-))/g;
const PLAIN_LABEL = /(?<=[\p{L}\p{Nd}_][[({]{1,2})[^[\](){}|"]+(?=[\])}])/gu;

/** Mends the usual faults of Mermaid written by hand or by a model, which would stop the parser. */
export function cleanMermaidSource(source: string): string {
  const plain = normalizeMermaidWhitespace(stripCodeFence(source.replaceAll('\r', '')));
  const [preamble = ''] = PREAMBLE.exec(plain) ?? [];
  const diagram = plain.slice(preamble.length);
  const type = mermaidDiagramType(diagram);
  const whole = isFlowchart(type)
    ? diagram.replace(QUOTED_LABEL, joinLines).replace(PLAIN_LABEL, joinLines)
    : diagram;
  const [header = '', ...body] = withoutBlankLines(mendSyntax(whole, type));
  const kept = body.filter((line) => isUnderstood(line, type));
  const styled = HAS_STYLES.test(type) ? kept.map(sanitizeStyleStatement) : kept;
  const lines = [...withoutBlankLines(preamble), header, ...styled.filter((line) => line !== '')];
  return lines.join('\n').replaceAll(LINE_BREAK, '\n');
}

function joinLines(label: string): string {
  return label.replaceAll('\n', LINE_BREAK);
}

function mendSyntax(diagram: string, type: string): string {
  if (isFlowchart(type)) {
    const plain = diagram.replace(REMARK, (found, remark?: string) => (remark ? '' : found));
    const statements = splitInlineStatements(renameKeywordNodeIds(plain));
    return normalizeSubgraphs(labelSpecialNames(quoteSpecialLabels(statements)));
  }
  if (type.startsWith('classdiagram')) return spaceClassBodies(diagram);
  if (type !== 'erdiagram') return diagram;
  return diagram.replace(ER_RESERVED_WORD, (found) => (found.startsWith('"') ? found : `${found}_`));
}

function withoutBlankLines(text: string): string[] {
  return text.split('\n').filter((line) => line.trim() !== '');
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

function isUnderstood(line: string, type: string): boolean {
  const text = line.trim();
  if (!isFlowchart(type)) return !/^linkStyle +(?:default|[\d, ]+) +\S+:/i.test(text);
  return !mayNameNodes(text) || hasLink(text) || /[[\](){}<>]|:::/.test(text) || isListOfNodes(text);
}
