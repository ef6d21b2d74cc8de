// What the loop says to the model in the user's place.

export const BUDGET_STOP_PROMPT =
  '本轮因重复调用没有取得新结果或达到上下文/执行预算而停止。请明确说明已完成与仍缺少的部分；不要编造数据或宣称整项任务完成。';

/** How a caller's notice that asks for a correction begins. */
export const CORRECTION_PREFIX = '（系统提示）';

export function isLoopNotice(text: string): boolean {
  return text === BUDGET_STOP_PROMPT || text.startsWith(CORRECTION_PREFIX);
}
