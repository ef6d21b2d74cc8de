/** What an AI canvas does to the scene: it joins it, takes its place, or changes it. */
export const CANVAS_ACTIONS = { APPEND: 'append', REPLACE: 'replace', EDIT: 'edit' } as const;

export type CanvasAction = (typeof CANVAS_ACTIONS)[keyof typeof CANVAS_ACTIONS];

/** The error for requests without a canvas, as old conversations still hold them. */
export const LEGACY_CANVAS_CARD_TEXT = '这张卡片来自旧版画布生成，已不再支持，请在对话里让 AI 重新画一次';

/** The error for a canvas that would be written over what was drawn meanwhile. */
export const CANVAS_CHANGED_TEXT = '生成期间画布已有新修改，为保留你的修改，本次结果未写入，请重试';

export function normalizeCanvasAction(
  action: unknown,
  fallback: CanvasAction = CANVAS_ACTIONS.APPEND,
): CanvasAction {
  const word = typeof action === 'string' ? action.trim().toLowerCase() : '';
  return Object.values(CANVAS_ACTIONS).find((known) => known === word) ?? fallback;
}
