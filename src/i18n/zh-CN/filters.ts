/**
 * Simplified Chinese texts for the filter toggle and search placeholders.
 */
export const filters = {
  toggleButton: {
    show: '显示筛选器',
    hide: '隐藏筛选器',
    tooltip: '显示/隐藏筛选器',
  },
  placeholder: {
    searchNotes: '搜索笔记...',
    searchNotesDeleted: '搜索回收站...',
    searchTodos: '搜索待办事项...',
  },
};
