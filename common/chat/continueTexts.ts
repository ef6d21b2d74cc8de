/** What the buttons under an unfinished reply send. The core knows them too, to bring a stopped reply back. */
export const CONTINUE_TEXTS = {
  short: '继续',
  long: '请继续上一条回答，从刚才中断的位置继续，避免重复已输出内容。',
} as const;

export function isContinueText(text: string): boolean {
  return Object.values<string>(CONTINUE_TEXTS).includes(text.trim());
}
