/** The sizes in which a widget can stand in a note. */
export const WIDGET_EMBED_SIZE_LABELS = { compact: '卡片', medium: '嵌入', full: '全屏' } as const;
