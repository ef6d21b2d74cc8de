import type { WidgetSize } from '../../../common/types/widgets/widget';

export const WIDGET_EMBED_SIZE_LABELS = { compact: '卡片', medium: '嵌入', full: '全屏' } as const;

/** In a note every widget has this one. */
const NEEDED = 'medium';

/** Tells what a widget lacks to be shown well in a note. */
export function describeMissingSize(sizes: readonly WidgetSize[]): string | undefined {
  return sizes.includes(NEEDED) ? undefined : `不支持${WIDGET_EMBED_SIZE_LABELS[NEEDED]}尺寸`;
}
