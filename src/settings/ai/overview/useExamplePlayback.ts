/*
 * Steps through the examples by timer. The whole state is one position, made of the example's
 * index and the number of revealed steps; each change of it runs the effect again, which sets the
 * next single timer.
 */
import { useEffect, useState } from 'react';
import { prefersReducedMotion } from '../../../utils/dom/prefersReducedMotion';

export const AI_DEMO_EXAMPLES = [
  {
    ask: '把这篇会议记录画成流程图',
    steps: ['读取当前笔记', '梳理步骤与分支', '生成画布', '等你确认后插入'],
  },
  {
    ask: '写一篇 8000 字的短篇小说，雨夜里的图书馆',
    steps: ['规划大纲与人物', '逐章写作 · 滚动摘要保持连贯', '合并成稿', '存成一篇新笔记'],
  },
  {
    ask: '做一个读书打卡组件，显示本月连续天数',
    steps: ['写清需求与数据结构', '生成组件代码', '沙箱试运行', '出错自动修复'],
  },
  {
    ask: '看看我今天和逾期的待办，排个顺序',
    steps: ['读取今天与逾期待办', '按重要 / 紧急排序', '给出执行顺序', '调整待办前先问你'],
  },
] as const;

/**
 * Must equal the length of every steps list above: a longer list would never be shown in full.
 */
const STEP_COUNT = 4;
/**
 * One example takes 900 + 3 × 700 + 2600 = 5600 ms; after the last one the modulo leads back to
 * the first.
 */
const WAIT_MS = { firstStep: 900, nextStep: 700, nextExample: 2600 };

/** Reveals the steps of one example after the other, round and round. With less motion it stands still. */
export function useExamplePlayback() {
  const [position, setPosition] = useState(() => startOf(0));
  useEffect(() => {
    if (prefersReducedMotion()) return;
    const { index, revealed } = position;
    const timer =
      revealed === STEP_COUNT
        ? setTimeout(() => setPosition(startOf((index + 1) % AI_DEMO_EXAMPLES.length)), WAIT_MS.nextExample)
        : setTimeout(
            () => setPosition({ index, revealed: revealed + 1 }),
            revealed === 0 ? WAIT_MS.firstStep : WAIT_MS.nextStep,
          );
    // Cancels the pending timer when a dot is clicked; otherwise its older index would overwrite
    // the choice.
    return () => clearTimeout(timer);
  }, [position]);

  return {
    ...position,
    example: AI_DEMO_EXAMPLES[position.index] ?? AI_DEMO_EXAMPLES[0],
    // Choosing the current example replays it from its start.
    select: (index: number) => setPosition(startOf(index)),
  };
}

/**
 * With reduced motion all steps are there at once, and selecting by dot still works.
 */
function startOf(index: number): { readonly index: number; readonly revealed: number } {
  return { index, revealed: prefersReducedMotion() ? STEP_COUNT : 0 };
}
