import type { PANEL_COMMANDS } from '../../commands';
import type { Bounds } from '../system/window';

interface HomeCard {
  readonly name: string;
  readonly description?: string;
  /** What a click on it opens. */
  readonly target?: CardTarget;
}

const CARDS = {
  'quick-note': { name: '快速记录', description: '写一句话直接存成笔记' },
  'todo-rate': { name: '待办完成率', target: { view: 'todo', filterBy: 'today' } },
  'todo-today': { name: '今日待办', target: { view: 'todo', filterBy: 'today' } },
  upcoming: {
    name: '未来 7 天',
    description: '按天列出即将到期的待办',
    target: { view: 'todo', filterBy: 'all' },
  },
  'recent-notes': { name: '最近笔记', target: { view: 'notes' } },
  'todo-overdue': { name: '逾期待办', target: { view: 'todo', filterBy: 'overdue' } },
  'notes-overview': { name: '笔记概览', target: { view: 'notes' } },
  focus: { name: '专注时长', target: { view: 'todo', filterBy: 'all' } },
  heatmap: { name: '笔记热力图', target: { view: 'timeline' } },
  'top-words': { name: '高频词', target: { view: 'notes' } },
  plugins: { name: '插件', target: { view: 'plugins', pluginStore: true } },
  'recent-clips': { name: '最近剪藏', description: '网页剪藏进来的文章', target: { view: 'notes' } },
  'pinned-notes': { name: '置顶笔记', description: '常用笔记的快捷入口', target: { view: 'notes' } },
  review: { name: '温故', description: '每天翻出一篇旧笔记重读' },
  tags: { name: '常用标签', description: '点标签筛选笔记', target: { view: 'notes' } },
} satisfies Record<string, HomeCard>;
export type HomeCardId = keyof typeof CARDS;

/** The cards of the home page that come with the program, in the order in which they are offered. */
export const HOME_CARDS: Readonly<Record<HomeCardId, HomeCard>> = CARDS;

export function isHomeCardId(id: unknown): id is HomeCardId {
  return typeof id === 'string' && Object.hasOwn(HOME_CARDS, id);
}

export function homeCardTarget(id: string): CardTarget | undefined {
  return isHomeCardId(id) ? HOME_CARDS[id].target : undefined;
}

export type DesktopCardSize = 'compact' | 'medium';

/** "desktop" is an ordinary window that stays when the user clears the desktop, "top" lies above all others. */
export type DesktopCardLayer = 'desktop' | 'top';

/** A card that the user pinned to the desktop, as it is stored: a widget instance or a home card. */
export type DesktopCardEntry = {
  readonly size: DesktopCardSize;
  readonly layer: DesktopCardLayer;
  /** Null until the card has been open once. */
  readonly bounds: Bounds | null;
  readonly pinnedAt: number;
} & (
  | { readonly instanceId: string; readonly cardId?: undefined }
  | { readonly cardId: HomeCardId; readonly instanceId?: undefined }
);

/** `key` is the instance id, or `home:` followed by the id of the home card. */
export type DesktopCard = DesktopCardEntry & { readonly key: string };

/** What to pin: an instance by its id, or a home card. */
export type DesktopCardTarget = string | { readonly cardId: HomeCardId };

export type DesktopPinAnswer =
  | { readonly pinned: true; readonly size: DesktopCardSize; readonly key: string }
  /** It was there already and has come forward. */
  | { readonly reused: true; readonly key: string };

/** How all cards on this computer look and react. */
export interface DesktopCardSettings {
  /** 0.15 to 1. */
  readonly opacity: number;
  readonly blur: boolean;
  /** 0.7 to 1.25. */
  readonly scale: number;
  /** Clicks go to what lies beneath; it is in force only without blur. */
  readonly clickThrough: boolean;
}

export interface DesktopCardAppearance extends DesktopCardSettings {
  readonly blurSupported: boolean;
}

/** Where the pointer is over a card that lets clicks through, in pixels from the window's corner. */
export type DesktopPointer =
  { readonly inside: false } | { readonly inside: true; readonly x: number; readonly y: number };

/** What the main window opens when a card, or something in it, is clicked. */
export interface CardTarget {
  readonly view?: 'notes' | 'todo' | 'timeline' | 'plugins';
  readonly filterBy?: 'today' | 'all' | 'overdue';
  readonly pluginStore?: boolean;
  readonly noteId?: number;
  /** What the list of notes is to search for. */
  readonly search?: string;
  /** The todo on which to start focusing; null opens the focus view without one. */
  readonly focusTodoId?: number | null;
  /** A note that another window has just made, and for which the user is typing there. */
  readonly newNoteId?: number;
  /** The dialog for a new todo, with the words that another window offers under this name. */
  readonly newTodo?: string;
  /** A floating panel, also with words. */
  readonly panel?: { readonly name: PanelName; readonly words: string };
}

export type PanelName = keyof typeof PANEL_COMMANDS;
