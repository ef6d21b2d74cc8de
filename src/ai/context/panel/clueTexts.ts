/*
 * Builds the short lines of the clue panel. Empty parts are dropped before joining, so a missing
 * label or reason leaves no stray dot.
 */
import type { RelatedNote } from '../../../../common/types/ai/contextPackage';
import type { Clues } from './useClues';

export function summarizeClues({ isLoading, count, notes }: Clues): string {
  if (isLoading) return '正在分析当前笔记';
  if (count === 0) return '暂无可靠关联';
  return joinParts([`${count} 条可用线索`, notes[0]?.reasons[0]]);
}

export function describeRelation({ reasons, timeLabel }: Pick<RelatedNote, 'reasons' | 'timeLabel'>): string {
  return joinParts([...new Set(reasons.map(reasonChipText)), timeLabel]);
}

export function joinParts(parts: readonly (string | null | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}

function reasonChipText(reason: string): string {
  // Only the first ： separates: 同标签：a：b becomes #a：b. Other kinds lose their detail, so 标题命中：京都
  // becomes 标题相关.
  const [kind = '', ...rest] = reason.split('：');
  const detail = rest.join('：');
  return kind === '同标签' && detail ? `#${detail}` : kind.replace('命中', '相关');
}
