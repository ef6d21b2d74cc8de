export interface CalloutLook {
  readonly icon: string;
  /** Of its left border and its title. */
  readonly color: string;
  /** The title of a callout that gives none. */
  readonly label: string;
}

/** By the word of `[!type]`, in lower case. Editor, preview and toolbar read this one table. */
export const CALLOUT_TYPES = {
  note: { icon: '\u2139\uFE0F', color: '#3b82f6', label: '备注' },
  tip: { icon: '💡', color: '#22c55e', label: '提示' },
  important: { icon: '💜', color: '#8b5cf6', label: '重要' },
  warning: { icon: '\u26A0\uFE0F', color: '#f59e0b', label: '警告' },
  caution: { icon: '🔴', color: '#ef4444', label: '注意' },
  info: { icon: '\u2139\uFE0F', color: '#3b82f6', label: '信息' },
  danger: { icon: '🔴', color: '#ef4444', label: '危险' },
  error: { icon: '❌', color: '#ef4444', label: '错误' },
  success: { icon: '✅', color: '#22c55e', label: '成功' },
  question: { icon: '❓', color: '#8b5cf6', label: '问题' },
  quote: { icon: '💬', color: '#6b7280', label: '引用' },
  example: { icon: '📝', color: '#06b6d4', label: '示例' },
  abstract: { icon: '📋', color: '#06b6d4', label: '摘要' },
  todo: { icon: '\u2611\uFE0F', color: '#3b82f6', label: '待办' },
  bug: { icon: '🐛', color: '#ef4444', label: 'Bug' },
  details: { icon: '📋', color: '#6b7280', label: '详情' },
  summary: { icon: '📊', color: '#06b6d4', label: '总结' },
  tldr: { icon: '⚡', color: '#f59e0b', label: 'TL;DR' },
  failure: { icon: '❌', color: '#ef4444', label: '失败' },
} as const satisfies Record<string, CalloutLook>;

/** For a type as a note writes it, which may be any word. */
export const CALLOUT_LOOKS: ReadonlyMap<string, CalloutLook> = new Map(Object.entries(CALLOUT_TYPES));

const MAIN_TYPES = ['note', 'tip', 'important', 'warning', 'caution'] as const;

/** Those that the toolbar offers. */
export const CALLOUT_TYPE_LIST = MAIN_TYPES.map((type) => ({ type, ...CALLOUT_TYPES[type] }));
