type ItemId = number | string;

/** What a list in multi-select mode tells the window. */
export interface MultiSelectReport {
  readonly isActive: boolean;
  readonly selectedIds: readonly ItemId[];
  readonly selectedCount: number;
  /** All items that pass the list's search and filters. */
  readonly totalCount: number;
  /** "" before the first report. */
  readonly itemType: '' | '笔记' | '待办事项' | 'AI对话';
}

/** Through it the window works on the selection of the list. */
export interface MultiSelectController {
  exitMultiSelectMode(): void;
  selectAll(): void;
  selectNone(): void;
}

export const NO_MULTI_SELECTION: MultiSelectReport = {
  isActive: false,
  selectedIds: [],
  selectedCount: 0,
  totalCount: 0,
  itemType: '',
};
