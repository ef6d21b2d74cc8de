import type { WidgetRecord } from '../../../common/types/widgets/widget';

/** The local date and time. What is no time stays as it is. */
export function formatTime(value: number | string | null | undefined): string {
  if (!value) return '';
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? String(value) : date.toLocaleString('zh-CN');
}

/** The widget's own fields, in the order in which they first appear. */
export function listFields(records: readonly WidgetRecord[]): readonly string[] {
  return [...new Set(records.flatMap(Object.keys))].filter((field) => !field.startsWith('_'));
}

export function cellText(record: WidgetRecord, field: string): string {
  const value = Object.hasOwn(record, field) ? record[field] : null;
  if (value === null || value === undefined) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
