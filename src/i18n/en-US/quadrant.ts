/**
 * Names in English the four combinations of urgent and important, each with a short piece of
 * advice. A count of 3 turns itemsCount into "3 items".
 */
export const quadrant = {
  urgentImportant: 'Urgent & Important',
  urgentImportantDesc: 'Handle immediately',
  importantNotUrgent: 'Important, Not Urgent',
  importantNotUrgentDesc: 'Plan and schedule',
  urgentNotImportant: 'Urgent, Not Important',
  urgentNotImportantDesc: 'Delegate if possible',
  neitherUrgentNorImportant: 'Neither Urgent nor Important',
  neitherUrgentNorImportantDesc: 'Do when you have time',
  itemsCount: '{count} items',
  urgent: 'Urgent',
  important: 'Important',
  empty: 'No items',
};
