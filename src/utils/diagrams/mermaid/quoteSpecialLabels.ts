/** The brackets around a label, by its shape. Those that begin like others come before them. */
const SHAPES = [
  ['(((', ')))'],
  ['((', '))'],
  ['([', '])'],
  ['[[', ']]'],
  ['[(', ')]'],
  ['{{', '}}'],
  ['[/', '/]'],
  ['[/', '\\]'],
  ['[\\', '\\]'],
  ['[\\', '/]'],
  ['[', ']'],
  ['(', ')'],
  ['{', '}'],
  ['>', ']'],
] as const;

/** Brackets may stand inside a label too. It ends at those behind which the line or a link goes on. */
const LABEL_END = String.raw`(?=\s*(?:$|[-=.~<&;@]|:::|[ox]--))`;
export const LABEL = SHAPES.map(
  ([start, end]) => `${literally(start)}[^"\\n]*?${literally(end)}${LABEL_END}`,
).join('|');
const QUOTED = String.raw`"[^"\n]*"`;
const EDGE_LABEL = String.raw`\|[^|\n]*\||(?:--|==|-\.)(?=[^->=.ox])[^\n]*?(?:--|==|\.-)`;
/** Quoted labels of nodes, and those of links. */
export const SHOWN_TEXT = `${QUOTED}|${EDGE_LABEL}`;
const NODE_LABEL = new RegExp(String.raw`${SHOWN_TEXT}|(?<=[\p{L}\p{N}_])(${LABEL})`, 'gmu');

/** Puts quotes around the labels of a flowchart in which some sign would mean something else. */
export function quoteSpecialLabels(source: string): string {
  return source
    .replace(NODE_LABEL, (found, label?: string) => (label ? quoteNodeLabel(label) : found))
    .replace(/(-{2,}>?)\|([^|"\n]*)\|/g, (found, link: string, label: string) =>
      /[():;\u4e00-\u9fa5]/.test(label) ? `${link}|"${label.trim()}"|` : found,
    );
}

function quoteNodeLabel(label: string): string {
  const [start, end] = SHAPES.find((shape) => label.startsWith(shape[0]) && label.endsWith(shape[1])) ?? [
    '',
    '',
  ];
  const text = label.slice(start.length, label.length - end.length).trim();
  return /[()[\]{}|:;]/.test(text) ? `${start}"${text}"${end}` : label;
}

function literally(text: string): string {
  return text.replace(/[()[\]{}\\/]/g, '\\$&');
}
