const LINK_OPERATORS = ['-->', '---', '.->', '.-', '==>', '===', '~~~', 'o--', '--o', 'x--', '--x'];

const STATEMENT = /^(?:flowchart|graph|subgraph|end|style|classDef|class|linkStyle|direction|click)\b/i;

/** The name of a node may hold these signs, and a hyphen that begins no link. */
const NAME = String.raw`(?:[\p{L}\p{M}\p{N}_.!?#$%*+'/]|-(?![->.]))+`;
const NAMES = new RegExp(String.raw`^${NAME}(?:\s*[&;]\s*${NAME})*\s*;?$`, 'u');

/** The first word of a diagram in lower case, such as "flowchart". */
export function mermaidDiagramType(diagram: string): string {
  return /^\s*([A-Za-z][\w-]*)/.exec(diagram)?.[1]?.toLowerCase() ?? '';
}

export function isFlowchart(type: string): boolean {
  return type === 'flowchart' || type === 'graph';
}

/** Whether a line of a flowchart may name nodes: it is not empty, no comment and no statement with a keyword. */
export function mayNameNodes(line: string): boolean {
  const text = line.trim();
  return text !== '' && !text.startsWith('%%') && !STATEMENT.test(text);
}

export function hasLink(line: string): boolean {
  return LINK_OPERATORS.some((operator) => line.includes(operator));
}

/** Whether a line holds the names of nodes and nothing else. Several words in a row are prose. */
export function isListOfNodes(text: string): boolean {
  return NAMES.test(text);
}
