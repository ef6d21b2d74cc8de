import { escapeInline } from '../../textUtils';

/** Numbers begin at 1. */
export function slideSection(title: string, number: number, blocks: readonly string[]): string {
  return [`## ${escapeInline(title) || `第 ${number} 页`}`, ...blocks.filter(Boolean)].join('\n\n');
}

/** A run of bullets stays one list; every other line is a paragraph. */
export function joinLines(lines: readonly string[]): string {
  const isBullet = (line = '') => /^\s*(?:-|\d+\.) /.test(line);
  const gapBefore = (index: number) => (isBullet(lines[index - 1]) && isBullet(lines[index]) ? '\n' : '\n\n');
  return lines.map((line, index) => (index === 0 ? line : gapBefore(index) + line)).join('');
}
