import { resolveTextColor } from '../../../common/markdown/colors';

const LABELS = {
  red: '红色',
  orange: '橙色',
  yellow: '黄色',
  green: '绿色',
  blue: '蓝色',
  purple: '紫色',
  pink: '粉色',
} as const;

/** The colours that the toolbar offers for text, by the names that Markdown knows them by. */
export const TEXT_COLORS = Object.entries(LABELS).map(([name, label]) => ({
  name,
  label,
  value: resolveTextColor(name),
}));
