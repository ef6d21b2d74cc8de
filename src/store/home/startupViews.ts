/** What the main window can open when the program starts. */
export const STARTUP_VIEWS = [
  { value: 'profile', label: '首页' },
  { value: 'notes', label: '笔记' },
  { value: 'todo', label: '待办' },
  { value: 'calendar', label: '日历' },
  { value: 'timeline', label: '时间轴' },
  { value: 'ai', label: 'AI' },
  { value: 'last', label: '上次离开时的页面' },
] as const;

export type StartupView = (typeof STARTUP_VIEWS)[number]['value'];
export type RestorableView = Exclude<StartupView, 'last'>;

export function isStartupView(view: unknown): view is StartupView {
  return STARTUP_VIEWS.some(({ value }) => value === view);
}

/** Whether the program can start with the view again; "last" is a choice and no view. */
export function isRestorableView(view: unknown): view is RestorableView {
  return isStartupView(view) && view !== 'last';
}
