/*
 * Builds the set of objects that the widget service works with, from the options given to it. The
 * order of construction matters: approvals need the storage, and the stored widgets need both
 * approvals and events. Approvals, both quotas and the schedule store share one storage object,
 * while the stored widgets, instances, drafts and manifests share one DAO.
 */
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { getShell } from '../../shell';
import type { Broadcast } from '../../utils/windows/broadcast';
import { Approvals } from './Approvals';
import type { CallServices, OutsideServices } from './calls/types';
import { AI_QUOTA, DailyQuota, NOTIFY_QUOTA } from './DailyQuota';
import { LiveManifests } from './LiveManifests';
import { WidgetNet } from './net/WidgetNet';
import { StoredWidgets } from './StoredWidgets';
import { deliverReminders } from './scheduler/deliverReminders';
import { ScheduleStore } from './scheduler/ScheduleStore';
import { WidgetScheduler } from './scheduler/WidgetScheduler';
import { WidgetDrafts } from './WidgetDrafts';
import { WidgetEvents } from './WidgetEvents';
import { WidgetInstances } from './WidgetInstances';
import { WidgetStorage } from './WidgetStorage';

/**
 * A key added here becomes optional in the options and then needs a default in
 * assembleWidgetParts.
 */
type WithDefault = 'dialogs' | 'clipboard' | 'net' | 'dao';

export interface WidgetServiceOptions
  extends Omit<OutsideServices, WithDefault>,
    Partial<Pick<OutsideServices, WithDefault>> {
  readonly broadcast: Broadcast;
}

export interface WidgetParts extends CallServices {
  readonly widgets: StoredWidgets;
  readonly instances: WidgetInstances;
}

/** The parts behind the widget service, in the database that holds the notes. */
export function assembleWidgetParts({ broadcast, ...given }: WidgetServiceOptions): WidgetParts {
  // The DAOs made below use the note service's own database manager.
  const { dbManager } = given.noteService;
  // A default is evaluated only when its option is undefined, so getShell() is not called if
  // dialogs and clipboard are both given.
  const {
    dialogs = getShell().dialogs,
    clipboard = getShell().clipboard,
    net = new WidgetNet(),
    dao = new WidgetDAO(dbManager),
  } = given;
  const events = new WidgetEvents(broadcast);
  const storage = new WidgetStorage(new PluginStorageDAO(dbManager));
  const approvals = new Approvals(storage);
  const widgets = new StoredWidgets(dao, approvals, events);
  const fire = deliverReminders(dao, given.showNotification, broadcast);
  // Spread first, so that an option passed as undefined cannot overwrite its default.
  return {
    ...given,
    dialogs,
    clipboard,
    net,
    dao,
    events,
    storage,
    approvals,
    widgets,
    instances: new WidgetInstances(dao, widgets, events),
    drafts: new WidgetDrafts(dao, widgets),
    manifests: new LiveManifests(dao),
    aiQuota: new DailyQuota(storage, AI_QUOTA),
    notifyQuota: new DailyQuota(storage, NOTIFY_QUOTA),
    scheduler: new WidgetScheduler(new ScheduleStore(storage), fire),
  };
}
