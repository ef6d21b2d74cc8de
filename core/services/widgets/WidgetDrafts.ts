import { randomUUID } from 'node:crypto';
import type { WidgetManifest } from '../../../common/types/widgets/widget';
import type { WidgetCodeChange, WidgetCreation } from '../../../common/types/widgets/widgetSummary';
import { DRAFT_PREFIX, isDraftId } from '../../../common/widgetDraftId';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import type { NewWidget, StoredWidgets } from './StoredWidgets';
import { validateCode } from './validateCode';
import { orNotFound, WidgetError } from './WidgetError';

export const DRAFT_GONE = '组件草稿已过期';
const LIFETIME_MS = 6 * 60 * 60 * 1000;

export interface WidgetDraft {
  readonly code: string;
  readonly manifest: WidgetManifest;
  /** The widget that it changes; null for a new one. */
  readonly widgetId: string | null;
  /** The version of that widget that it began with. */
  readonly baseVersion: number | null;
  readonly createdAt: number;
}

export interface DraftOptions {
  readonly widgetId?: string;
  /** The instance whose data the draft runs on, in a copy. */
  readonly cloneDataFrom?: string;
  readonly baseVersion?: number;
}

export type SaveOptions = Pick<NewWidget, 'instanceName' | 'versionNote'>;

/** Code that runs before it is saved. It lives in memory; its records stand in the database under the draft's id. */
export class WidgetDrafts {
  private readonly drafts = new Map<string, WidgetDraft>();

  constructor(
    private readonly dao: WidgetDAO,
    private readonly widgets: StoredWidgets,
  ) {}

  create(code: string, { widgetId, cloneDataFrom, baseVersion }: DraftOptions): string {
    const manifest = validateCode(code);
    this.prune();
    const id = DRAFT_PREFIX + randomUUID();
    if (cloneDataFrom && this.dao.getInstance(cloneDataFrom)) this.dao.cloneRecords(cloneDataFrom, id);
    this.drafts.set(id, {
      code,
      manifest,
      widgetId: widgetId || null,
      baseVersion: baseVersion ?? (widgetId ? this.dao.latestVersion(widgetId) : null),
      createdAt: Date.now(),
    });
    return id;
  }

  update(id: string, code: string): string {
    const draft = orNotFound(this.get(id), DRAFT_GONE);
    this.drafts.set(id, { ...draft, code, manifest: validateCode(code), createdAt: Date.now() });
    return id;
  }

  get(id: string): WidgetDraft | null {
    return this.drafts.get(id) ?? null;
  }

  /** False for an id that is not a draft's: the records of an instance are never dropped here. */
  discard(id: string): boolean {
    if (!isDraftId(id)) return false;
    this.drafts.delete(id);
    this.dao.dropRecords(id);
    return true;
  }

  prune(): void {
    for (const [id, { createdAt }] of this.drafts) {
      if (Date.now() - createdAt > LIFETIME_MS) this.discard(id);
    }
  }

  save(id: string, { instanceName, versionNote }: SaveOptions): WidgetCodeChange | WidgetCreation {
    const { code, widgetId, baseVersion } = orNotFound(this.get(id), `${DRAFT_GONE}，请重新生成`);
    if (widgetId && this.dao.latestVersion(widgetId) !== baseVersion) {
      throw new WidgetError('CONFLICT', '生成期间组件已有新版本，草稿已保留，请基于最新版本重新修改');
    }
    // Together with the end of its records: a card that has failed is tried again, and would make a second widget.
    const saved = this.dao.inTransaction(() => {
      const change = widgetId
        ? this.widgets.updateCode(widgetId, code, versionNote || 'AI 修改')
        : this.widgets.create({ code, instanceName, draftId: id, versionNote: versionNote || 'AI 生成' });
      this.dao.dropRecords(id);
      return change;
    });
    this.drafts.delete(id);
    return saved;
  }
}
