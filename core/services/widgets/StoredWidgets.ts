/*
 * Keeps the stored widgets and announces changes to them. Changes of code are checked first, then
 * written in one transaction together with a new version, and announced after that. Summaries join
 * the stored row with the manifest parsed from its code and with the user's decisions from
 * Approvals. Most methods begin by looking the widget up, which throws when it is gone.
 */
import type {
  WidgetItem,
  WidgetManifest,
  WidgetSource,
  WidgetVersion,
} from '../../../common/types/widgets/widget';
import type {
  ListedWidget,
  WidgetCodeChange,
  WidgetCreation,
  WidgetSummary,
} from '../../../common/types/widgets/widgetSummary';
import { isDraftId } from '../../../common/widgetDraftId';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import type { Approvals } from './Approvals';
import { parseManifest } from './manifest';
import { validateCode } from './validateCode';
import { orNotFound } from './WidgetError';
import type { WidgetEvents } from './WidgetEvents';

export const WIDGET_GONE = '组件不存在或已删除';

export interface NewWidget {
  readonly code: string;
  readonly source?: WidgetSource;
  readonly storeId?: string | null;
  readonly pinned?: boolean;
  readonly instanceName?: string;
  /** Its records become those of the first instance. */
  readonly draftId?: string;
  /** False: it gets no permission before the user approves it. */
  readonly trusted?: boolean;
  readonly versionNote?: string;
}

/** The user's widgets: their code, its versions and what they are allowed. */
export class StoredWidgets {
  constructor(
    private readonly dao: WidgetDAO,
    private readonly approvals: Approvals,
    private readonly events: WidgetEvents,
  ) {}

  /**
   * The count covers live instances; deleted ones are not listed.
   */
  list(): ListedWidget[] {
    return this.dao.listWidgets().map((widget) => ({
      ...this.summarize(widget),
      instanceCount: this.dao.listInstances(widget.id).length,
    }));
  }

  /** Throws unless it is live. */
  find(id: string): WidgetItem {
    return orNotFound(this.dao.getWidget(id), WIDGET_GONE);
  }

  /**
   * The code is taken out, so a summary stays small however long the code is. A manifest with
   * errors still gives a summary, with the error beside it.
   */
  summarize({ code, ...widget }: WidgetItem): WidgetSummary {
    const { manifest, error } = parseManifest(code);
    return {
      ...widget,
      name: widget.name || manifest.name,
      manifest,
      manifestError: error,
      pendingApproval: this.approvals.isPending(widget.id),
      network: this.approvals.networkStatus(widget.id, manifest),
    };
  }

  /**
   * Trust is the default, so a caller with code from elsewhere must pass false itself.
   */
  create(given: NewWidget): WidgetCreation {
    const { code, source, storeId, pinned, instanceName, draftId, trusted = true } = given;
    const { name } = validateCode(code);
    // One transaction: a widget that lost its mark in a crash would count as trusted.
    const creation = this.dao.inTransaction(() => {
      const widget = this.dao.insertWidget({ name, code, source, storeId, pinned });
      this.dao.addVersion(widget.id, code, given.versionNote ?? '创建');
      const instance = this.dao.insertInstance({ widgetId: widget.id, name: instanceName || name });
      // The check keeps an ordinary id, given by mistake, from losing its records to the new
      // instance.
      if (draftId && isDraftId(draftId)) this.dao.moveRecords(draftId, instance.id);
      if (!trusted) this.approvals.setPending(widget.id, true);
      return { widget: this.summarize(widget), instance };
    });
    // Announced after the transaction, so listeners find the finished widget, and a creation that
    // was undone is not announced.
    this.events.listChanged('widget-created');
    return creation;
  }

  /**
   * Approvals are left as they are. If a.example was approved and the new code also wants
   * b.example, the summary shows b.example as pending.
   */
  updateCode(id: string, code: string, versionNote: string): WidgetCodeChange {
    this.find(id);
    const { name } = validateCode(code);
    const change = this.dao.inTransaction(() => {
      // Must be read before addVersion, or it would be the version that is just being added.
      const previousVersion = this.dao.latestVersion(id);
      const widget = orNotFound(this.dao.updateWidget(id, { name, code }), WIDGET_GONE);
      const version = this.dao.addVersion(id, code, versionNote);
      return { widget: this.summarize(widget), version, previousVersion };
    });
    this.events.listChanged('widget-updated');
    return change;
  }

  listVersions(id: string): WidgetVersion[] {
    return this.dao.listVersions(this.find(id).id);
  }

  /** The old code becomes the newest version, so nothing is lost by it. */
  rollback(id: string, version: number): WidgetCodeChange {
    // Number lets a version that arrives as text be found too. An unknown one throws with its own
    // message, before anything is written.
    const stored = this.dao.getVersion(this.find(id).id, Number(version));
    return this.updateCode(id, orNotFound(stored, `版本 ${version} 不存在`).code, `回滚到版本 ${version}`);
  }

  setPinned(id: string, pinned: boolean): true {
    this.dao.updateWidget(this.find(id).id, { pinned: Boolean(pinned) });
    this.events.listChanged('widget-pinned');
    return true;
  }

  /** Instances that were deleted before keep their own time. */
  delete(id: string): true {
    this.find(id);
    // One mark for all, so the widget and the instances that go with it bear the same time.
    const mark = { isDeleted: true, deletedAt: Date.now() };
    // Together, so that a failure halfway leaves no live widget whose instances are partly
    // deleted.
    this.dao.inTransaction(() => {
      for (const instance of this.dao.listInstances(id)) this.dao.updateInstance(instance.id, mark);
      this.dao.updateWidget(id, mark);
    });
    this.events.listChanged('widget-deleted');
    return true;
  }

  approve(id: string): true {
    this.approvals.setPending(id, false);
    this.events.listChanged('widget-approved');
    return true;
  }

  /**
   * Adds the hosts of the current manifest to those allowed before, and clears an earlier refusal.
   */
  approveNetwork(id: string): true {
    this.approvals.approveNetwork(id, this.readManifest(id));
    this.events.listChanged('widget-network-approved');
    return true;
  }

  /**
   * Records the hosts that are still pending: with a.example allowed and both a.example and
   * b.example wanted, the refusal covers b.example.
   */
  declineNetwork(id: string): true {
    this.approvals.declineNetwork(id, this.readManifest(id));
    this.events.listChanged('widget-network-declined');
    return true;
  }

  /**
   * Parsed from the code as stored now, so a decision applies to the hosts that this code names.
   */
  private readManifest(id: string): WidgetManifest {
    return parseManifest(this.find(id).code).manifest;
  }
}
