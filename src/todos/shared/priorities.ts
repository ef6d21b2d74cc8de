import type { TodoPriority } from '../../../common/types/todos/todo';
import { MinusIcon } from '../../icons/controlIcons';
import { type AppIcon, createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle, roundRect } from '../../icons/shapes';
import { PRIORITY_COLORS as COLORS } from '../../utils/todos/todoPriority';

export { getPriorityFromFlags } from '../../utils/todos/todoPriority';

interface Priority {
  readonly key: TodoPriority;
  readonly label: string;
  readonly color: string;
  /** The higher, the earlier in a list. */
  readonly order: number;
  readonly icon: AppIcon;
}

/** Todos from elsewhere may carry words that are none of ours. */
type Word = string | null | undefined;

const AlertIcon = createAppIcon('AlertIcon', glyph([roundRect(10, 3, 4, 12, 2), circle(12, 19.2, 2.3)]));
const FlagIcon = createAppIcon('FlagIcon', glyph(['M5 3h15l-3.4 5.2L20 13.5H7.6V21H5Z']));
const BoltIcon = createAppIcon('BoltIcon', glyph(['M13.8 2 5 13.6h5.6L10.2 22 19 10.4h-5.6Z']));
const DotIcon = createAppIcon('DotIcon', glyph([circle(12, 12, 4)]));

export const PRIORITY_CONFIG: Readonly<Record<TodoPriority, Priority>> = {
  urgent: { key: 'urgent', label: '紧急重要', color: COLORS.urgent, order: 4, icon: AlertIcon },
  important: { key: 'important', label: '重要不紧急', color: COLORS.important, order: 3, icon: FlagIcon },
  normal: { key: 'normal', label: '紧急不重要', color: COLORS.normal, order: 2, icon: BoltIcon },
  low: { key: 'low', label: '不重要不紧急', color: COLORS.low, order: 1, icon: MinusIcon },
};

/**
 * Order 0 puts unknown words after `low`, which has 1. It has no `key`, so a lookup can't pass it
 * off as a real priority.
 */
const UNKNOWN = { label: '普通', color: PRIORITY_CONFIG.low.color, order: 0, icon: DotIcon };
/**
 * A map finds only the four keys put into it, while indexing the object with a word like
 * "constructor" would reach its prototype.
 */
const BY_WORD = new Map<Word, Priority>(Object.entries(PRIORITY_CONFIG));
const lookUp = (key: Word) => BY_WORD.get(key) ?? UNKNOWN;

export const getAllPriorities = (): readonly Priority[] => Object.values(PRIORITY_CONFIG);
export const getPriorityColor = (key: Word): string => lookUp(key).color;
export const getPriorityLabel = (key: Word): string => lookUp(key).label;
export const getPriorityOrder = (key: Word): number => lookUp(key).order;

/**
 * For sorting, highest first: urgent as `a` and low as `b` give 1 - 4 = -3, so urgent comes first.
 * Equal priorities give 0 and keep their relative order.
 */
export function comparePriorityDesc(
  a: { readonly priority?: Word },
  b: { readonly priority?: Word },
): number {
  return getPriorityOrder(b.priority) - getPriorityOrder(a.priority);
}
