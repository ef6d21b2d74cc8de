import type { WidgetUsage } from '../../../common/types/widgets/widgetSummary';
import { WidgetError } from './WidgetError';
import type { WidgetStorage } from './WidgetStorage';

export const AI_QUOTA = {
  key: 'aiUsage',
  limit: 50,
  refusal: '这个组件今天的 AI 调用已达上限（50 次）',
} as const;

export const NOTIFY_QUOTA = {
  key: 'notifyUsage',
  limit: 30,
  refusal: '这个组件今天的通知已达上限（30 条）',
} as const;

/** Counts something for each widget, with all its instances, by the day in UTC. */
export class DailyQuota {
  constructor(
    private readonly storage: WidgetStorage,
    private readonly rule: typeof AI_QUOTA | typeof NOTIFY_QUOTA,
  ) {}

  usage(widgetId: string): WidgetUsage {
    return { used: Number(this.storage.get(widgetId, this.key())) || 0, limit: this.rule.limit };
  }

  /** Throws when nothing is left. Don't wait between this and `count`: calls side by side would pass the limit. */
  check(widgetId: string): void {
    const { used, limit } = this.usage(widgetId);
    if (used >= limit) throw new WidgetError('QUOTA_EXCEEDED', this.rule.refusal);
  }

  count(widgetId: string): void {
    this.storage.set(widgetId, this.key(), this.usage(widgetId).used + 1);
  }

  private key(): string {
    return `${this.rule.key}:${new Date().toISOString().slice(0, 10)}`;
  }
}
