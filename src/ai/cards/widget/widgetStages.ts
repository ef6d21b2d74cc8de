/*
 * Turns widget progress into one line per stage, each with a label and a state.
 */
import type { WidgetProgress, WidgetStage } from '../../actions/progressStores';

interface StageLine {
  readonly stage: WidgetStage;
  readonly label: string;
  readonly state: 'done' | 'skipped' | 'current' | 'later';
}

const WIDGET_STAGES = [
  ['writing', '编写组件'],
  ['testing', '预览检查'],
  ['fixing', '自动修复'],
  ['saving', '保存'],
] as const;

export function describeStages({ stage: current, round, chars }: WidgetProgress = {}): StageLine[] {
  // Without a current stage this is -1, so no index lies below it and all stages are 'later'.
  const reached = WIDGET_STAGES.findIndex(([stage]) => stage === current);
  return WIDGET_STAGES.map(([stage, name], index) => {
    const isFixing = stage === 'fixing';
    // Fixing that was passed without a round never ran, so it isn't shown as done.
    if (isFixing && index < reached && !round) return { stage, label: `${name}（不需要）`, state: 'skipped' };
    const isWriting = stage === current && (isFixing ? round : stage === 'writing');
    // Fixing with round 2 and 300 chars reads '自动修复 · 第 2 轮 · 300 字'; a round or count of 0 drops
    // out.
    const parts = [name, isFixing && round && `第 ${round} 轮`, isWriting && chars && `${chars} 字`];
    const passed = index < reached ? 'done' : 'later';
    return { stage, label: parts.filter(Boolean).join(' · '), state: stage === current ? 'current' : passed };
  });
}
