import { type HomeCardId, homeCardIds } from '../../../common/types/widgets/desktopCard';
import { widgetsItem } from '../widgets/widgetsItem';

interface HomeCard {
  readonly id: HomeCardId;
  readonly name: string;
  readonly description?: string;
}

const DESCRIPTIONS: Readonly<Record<HomeCardId, Omit<HomeCard, 'id'>>> = {
  'quick-note': { name: '快速记录', description: '写一句话直接存成笔记' },
  'todo-rate': { name: '待办完成率' },
  'todo-today': { name: '今日待办' },
  upcoming: { name: '未来 7 天', description: '按天列出即将到期的待办' },
  'recent-notes': { name: '最近笔记' },
  'todo-overdue': { name: '逾期待办' },
  'notes-overview': { name: '笔记概览' },
  focus: { name: '专注时长' },
  heatmap: { name: '笔记热力图' },
  'top-words': { name: '高频词' },
  plugins: { name: '插件' },
  'recent-clips': { name: '最近剪藏', description: '网页剪藏进来的文章' },
  'pinned-notes': { name: '置顶笔记', description: '常用笔记的快捷入口' },
  review: { name: '温故', description: '每天翻出一篇旧笔记重读' },
  tags: { name: '常用标签', description: '点标签筛选笔记' },
};

/** The cards that come with the program, in the order in which they are offered. */
export const HOME_BUILTIN_CARDS: readonly HomeCard[] = homeCardIds.map((id) => ({
  id,
  ...DESCRIPTIONS[id],
}));

const DEFAULT_HOME_CARDS: readonly HomeCardId[] = [
  'quick-note',
  'todo-rate',
  'todo-today',
  'upcoming',
  'recent-notes',
  'todo-overdue',
  'notes-overview',
  'focus',
  'heatmap',
  'review',
  'top-words',
];

/** The cards of a new home page. Widgets that stood on the page while the widget store kept it come first. */
export function defaultHomeCards(): readonly string[] {
  const earlier = widgetsItem.read()?.profileInstanceIds;
  const widgetCards = Array.isArray(earlier) ? earlier.map((id) => widgetCardId(String(id))) : [];
  return [...widgetCards, ...DEFAULT_HOME_CARDS];
}

const WIDGET_PREFIX = 'widget:';

/** The card that shows a widget instance. */
export function widgetCardId(instanceId: string): string {
  return WIDGET_PREFIX + instanceId;
}

/** The widget instance that a card shows; null for a card that comes with the program. */
export function parseWidgetCardId(cardId: unknown): string | null {
  const text = String(cardId);
  return text.startsWith(WIDGET_PREFIX) ? text.slice(WIDGET_PREFIX.length) : null;
}
