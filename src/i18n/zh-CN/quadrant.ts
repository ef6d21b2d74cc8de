/**
 * Simplified Chinese names and short advice for the four urgency and importance pairings; {count}
 * must stay intact.
 */
export const quadrant = {
  urgentImportant: '重要且紧急',
  urgentImportantDesc: '立即处理',
  importantNotUrgent: '重要不紧急',
  importantNotUrgentDesc: '计划安排',
  urgentNotImportant: '紧急不重要',
  urgentNotImportantDesc: '尽快完成',
  neitherUrgentNorImportant: '不紧急不重要',
  neitherUrgentNorImportantDesc: '有空再做',
  itemsCount: '{count} 个元素',
  urgent: '紧急',
  important: '重要',
  empty: '暂无待办',
};
