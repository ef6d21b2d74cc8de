/**
 * Simplified Chinese labels for the import dialog and its buttons.
 */
export const dialog = {
  importData: '导入数据',
  importing: '导入中...',
  done: '完成',
  cancel: '取消',
};
