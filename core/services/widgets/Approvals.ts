import type { WidgetManifest } from '../../../common/types/widgets/widget';
import type { WidgetNetworkStatus } from '../../../common/types/widgets/widgetSummary';
import type { WidgetStorage } from './WidgetStorage';

/** Where they are stored. */
export const APPROVAL_KEYS = ['pendingApproval', 'netApproved', 'netDeclined'] as const;

/** What the user has allowed a widget. Always read from the store, so that a decision holds for the very next call. */
export class Approvals {
  constructor(private readonly storage: WidgetStorage) {}

  isPending(widgetId: string): boolean {
    return Boolean(this.storage.get(widgetId, 'pendingApproval'));
  }

  setPending(widgetId: string, isPending: boolean): void {
    this.storage.set(widgetId, 'pendingApproval', isPending || null);
  }

  /** A refusal holds for exactly the hosts that were refused: new code with another host asks again. */
  networkStatus(widgetId: string, { permissions, network }: WidgetManifest): WidgetNetworkStatus {
    const hosts = permissions.includes('net:fetch') ? network : [];
    const allowed = this.allowedHosts(widgetId);
    const pending = hosts.filter((host) => !allowed.includes(host));
    const declined = pending.length > 0 && pending.join(',') === this.storage.get(widgetId, 'netDeclined');
    return { hosts, pending, declined };
  }

  approveNetwork(widgetId: string, manifest: WidgetManifest): void {
    const hosts = new Set([...this.allowedHosts(widgetId), ...manifest.network]);
    this.storage.set(widgetId, 'netApproved', [...hosts].sort());
    this.storage.set(widgetId, 'netDeclined', null);
  }

  declineNetwork(widgetId: string, manifest: WidgetManifest): void {
    this.storage.set(
      widgetId,
      'netDeclined',
      this.networkStatus(widgetId, manifest).pending.join(',') || null,
    );
  }

  private allowedHosts(widgetId: string): string[] {
    const stored = this.storage.get(widgetId, 'netApproved');
    return Array.isArray(stored) ? stored.filter((host) => typeof host === 'string') : [];
  }
}
