import type { WidgetProblem } from '../../../common/types/widgets/widget';
import type { ProbeResult } from './widgetProbe';

export const NOT_CHECKED = { message: '预览检查不可用，不能将未检查的草稿发布为组件' } as const;

/** An empty root element and a script are all that a blank page holds. */
const BLANK_ELEMENTS = 2;
const TOLERATED_OVERFLOW_PX = 8;

/** What one run of a draft has shown to be wrong. */
export function probeResultProblems({ errors, health, skipped }: ProbeResult): readonly WidgetProblem[] {
  if (skipped) return [NOT_CHECKED];
  if (!health) {
    if (errors.length > 0) return errors;
    return [{ message: '组件加载超时，没有完成渲染（可能有死循环，或脚本在加载时就中断了）' }];
  }
  const { elements, text, overflowX, issues } = health;
  const isBlank = elements <= BLANK_ELEMENTS && !text;
  const messages = [
    ...(isBlank ? ['白屏：组件加载后页面上没有渲染出任何内容'] : []),
    ...(overflowX > TOLERATED_OVERFLOW_PX
      ? [`页面横向溢出 ${overflowX}px，请使用响应式宽度，避免内容被裁切`]
      : []),
    ...issues,
  ];
  return [...errors, ...messages.map((message) => ({ message }))];
}
