const LINK_OPERATORS = ['-->', '---', '.->', '.-', '==>', '===', '~~~', 'o--', '--o', 'x--', '--x'];

const STATEMENT = /^(?:flowchart|graph|subgraph|end|style|classDef|class|linkStyle|direction|click)\b/i;

/** The first word of the source in lower case, such as "flowchart". */
export function mermaidDiagramType(source: string): string {
  return /^\s*([A-Za-z][\w-]*)/.exec(source)?.[1]?.toLowerCase() ?? '';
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

export function isIdentifier(text: string): boolean {
  return /^[A-Za-z_]\w*$/.test(text);
}
