/*
 * Connects `widget:` channels to the widget service, the desktop cards service and the plugin
 * registry. The services come in as getters that run while a request is handled, so registration
 * can happen before they exist. One shared getter serves the groups for widgets, instances, drafts
 * and the store, while desktop cards look up their own service. Store requests draw on two
 * sources: the registry names the entry, and the widget service then lists, installs or previews
 * it.
 */
import type { RegistryEntry } from '../../../common/types/plugins/pluginStore';
import type { CollectionOverview } from '../../../common/types/widgets/widgetSummary';
import { answerInTurn } from '../../services/answerInTurn';
import type { DesktopWidgets } from '../../services/desktopCards/DesktopWidgets';
import type { PluginManager } from '../../services/plugins/PluginManager';
import { CALLS } from '../../services/widgets/calls/handleCall';
import type { WidgetService } from '../../services/widgets/WidgetService';
import { getShell } from '../../shell';
import { CodedError } from '../../utils/codedError';
import { codedEntries } from '../dataEntries';
import { requireService } from '../failures';
import { registerIpcHandlers } from '../helpers';
import { ensureDraft } from './ensureDraft';
import { exportWidget, importWidget } from './widgetFiles';

/**
 * Narrowed to the two methods the store needs: one reads the entries, the other finds where an
 * entry's source lies. Nothing here can come to depend on the rest of the manager.
 */
export type Registry = Pick<PluginManager, 'readRegistryFile' | 'resolveRegistrySourcePath'>;

const answer = codedEntries('Widget');
const answerQuietly = codedEntries();

/** Widgets, their instances and the cards on the desktop. Every failure carries a code. */
export function registerWidgetHandlers(
  getWidgetService: () => WidgetService | undefined,
  getPluginManager: () => Registry | undefined,
  getDesktopWidgets: () => DesktopWidgets | undefined,
): void {
  // Runs again for each request, so a service that appears after registration is picked up.
  // Without the check an early request would fail on `undefined` with a TypeError instead of the
  // code NOT_READY.
  const widgets = () => {
    const service = getWidgetService();
    if (!service) throw new CodedError('NOT_READY', '组件服务尚未就绪');
    return service;
  };
  registerWidgets(widgets);
  registerInstances(widgets);
  registerDrafts(widgets);
  registerStore(widgets, getPluginManager);
  registerDesktopCards(getDesktopWidgets);
}

function registerWidgets(widgets: () => WidgetService): void {
  // Handlers get the sender first, then the page's arguments. Import and export are the two that
  // use the sender: they pass its window on.
  registerIpcHandlers([
    answer('widget:list', () => widgets().listWidgets()),
    answer('widget:get', (_sender, id) => widgets().getWidget(id, { withCode: true })),
    answer('widget:set-pinned', (_sender, id, pinned) => widgets().setPinned(id, pinned)),
    answer('widget:delete', (_sender, id) => widgets().deleteWidget(id)),
    answer('widget:versions', (_sender, id) => widgets().listVersions(id)),
    answer('widget:rollback', (_sender, id, version) => widgets().rollback(id, version)),
    answer('widget:approve', (_sender, id) => widgets().approve(id)),
    answer('widget:approve-network', (_sender, id) => widgets().approveNetwork(id)),
    answer('widget:decline-network', (_sender, id) => widgets().declineNetwork(id)),
    answer('widget:ai-usage', (_sender, id) => widgets().getAiUsage(id)),
    answer('widget:import-file', ({ window }) => importWidget(widgets(), window)),
    answer('widget:export-file', ({ window }, id) => exportWidget(widgets(), id, window)),
  ]);
}

function registerInstances(widgets: () => WidgetService): void {
  // `?? {}` stands in for options, params or context that a page leaves out or sends as null. For
  // `widget:rpc`, a method that is absent from CALLS counts as one that does not ask, and still
  // goes to `handleRpc`, which has to deal with the unknown name. The service is looked up inside
  // the callback, when the turn comes, not when the request arrives.
  registerIpcHandlers([
    answer('widget:instances', (_sender, widgetId, options) =>
      widgets().listInstances(widgetId, options ?? {}),
    ),
    answer('widget:all-instances', () => widgets().listAllInstances()),
    answer('widget:orphaned-instances', () => widgets().listOrphanedInstances()),
    answer('widget:instance-get', (_sender, id) => widgets().getInstance(id)),
    answer('widget:instance-create', (_sender, widgetId, name) => widgets().createInstance(widgetId, name)),
    answer('widget:instance-rename', (_sender, id, name) => widgets().renameInstance(id, name)),
    answer('widget:instance-delete', (_sender, id) => widgets().deleteInstance(id)),
    answer('widget:instance-restore', (_sender, id) => widgets().restoreInstance(id)),
    answer('widget:data-overview', (_sender, instanceId) => describeData(widgets().dao, instanceId)),
    answer('widget:rpc', (_sender, ref, method, params, context) =>
      answerInTurn(Boolean(CALLS.get(method)?.asks), () =>
        widgets().handleRpc(ref, method, params ?? {}, context ?? {}),
      ),
    ),
  ]);
}

/** A page shows that many records of each collection; it may have thousands. */
const SHOWN_RECORDS = 500;

function describeData(dao: WidgetService['dao'], instanceId: string): readonly CollectionOverview[] {
  // `count` comes from the listing and is not cut, so a page can tell that records are left out: a
  // collection of 1200 records gives a count of 1200 and 500 records.
  return dao.listCollections(instanceId).map(({ collection, count }) => ({
    collection,
    count,
    records: dao.listRecords(instanceId, collection).slice(0, SHOWN_RECORDS),
  }));
}

function registerDrafts(widgets: () => WidgetService): void {
  registerIpcHandlers([
    answer('widget:save-draft', (_sender, id, options) => widgets().saveDraft(id, options ?? {})),
    answer('widget:draft-discard', (_sender, id) => widgets().discardDraft(id)),
    answer('widget:draft-ensure', (_sender, draft) => ensureDraft(widgets(), draft)),
  ]);
}

/** The widgets that come with the program stand in the plugins' list. */
function registerStore(widgets: () => WidgetService, getRegistry: () => Registry | undefined): void {
  // With no plugin manager yet, the optional call yields undefined and the list is empty, so the
  // store shows no entries from the registry instead of failing.
  const readEntries = async () => {
    const entries = (await getRegistry()?.readRegistryFile()) ?? [];
    // Other kinds of plugin share the registry. Dropping them here also means that the id of one
    // of them cannot be installed or previewed as a widget.
    return entries.filter(({ type }) => type === 'widget');
  };
  // Needs the registry itself, so it goes through `requireService` where `readEntries` makes do
  // with an empty list.
  const resolvePath = (entry: RegistryEntry) =>
    requireService(getRegistry()).resolveRegistrySourcePath(entry);
  // A page sends just an id; the entry handed to the service is taken from the registry, never
  // from the page. If two entries share an id, the first wins.
  const findEntry = async (id: string) => {
    const entry = (await readEntries()).find((candidate) => candidate.id === id);
    if (!entry) throw new CodedError('NOT_FOUND', '商店中没有这个组件');
    return entry;
  };

  // `widgets()` is evaluated before the awaited argument, so a missing widget service is reported
  // as NOT_READY before the registry is read or an id can be NOT_FOUND.
  registerIpcHandlers([
    answer('widget:store-list', async () => widgets().listStoreWidgets(await readEntries(), resolvePath)),
    answer('widget:store-install', async (_sender, id) =>
      widgets().installFromStore(await findEntry(id), resolvePath),
    ),
    answer('widget:store-preview', async (_sender, id) =>
      widgets().createStorePreview(await findEntry(id), resolvePath),
    ),
  ]);
}

function registerDesktopCards(getDesktopWidgets: () => DesktopWidgets | undefined): void {
  // Same pattern as `widgets` above, with a message of its own for the desktop service.
  const cards = () => {
    const service = getDesktopWidgets();
    if (!service) throw new CodedError('NOT_READY', '桌面组件尚未就绪');
    return service;
  };

  registerIpcHandlers([
    answerQuietly('widget:desktop-pin', (_sender, target, options) => cards().pin(target, options ?? {})),
    answerQuietly('widget:desktop-unpin', (_sender, key) => cards().unpin(key)),
    answerQuietly('widget:desktop-set-size', (_sender, key, size) => cards().setSize(key, size)),
    answerQuietly('widget:desktop-set-layer', (_sender, key, layer) => cards().setLayer(key, layer)),
    answerQuietly('widget:desktop-list', () => cards().list()),
    answerQuietly('widget:desktop-restore-get', () => cards().getRestoreOnLaunch()),
    answerQuietly('widget:desktop-restore-set', (_sender, enabled) => cards().setRestoreOnLaunch(enabled)),
    answerQuietly('widget:desktop-appearance-get', () => cards().getAppearance()),
    answerQuietly('widget:desktop-appearance-set', (_sender, changes) =>
      cards().setAppearance(changes ?? {}),
    ),
  ]);
  // A listener, not an answering entry. A missing service is passed over by `?.` without an error,
  // and `Boolean` makes sure that the service gets true or false whatever the page sent.
  getShell().channels.listen('widget:desktop-mouse-capture', ({ window }, capture) => {
    try {
      getDesktopWidgets()?.setMouseCapture(window, Boolean(capture));
    } catch {
      // The page can do nothing about it, and tells the next move of the pointer.
    }
  });
}
