import { Variant } from '@jellybrick/dbus-next';
import type { SessionBus } from '../../../core/shell/thread/bus/SessionBus';
import { joinDesktop, makeObject } from './desktopPart';

const NAME = 'org.kde.StatusNotifierWatcher';

/** Plays the desktop's panel. `heard` is told the name of each tray icon; `isDrawn` is whether anybody shows them. */
export function startPanel(heard = (_name: string) => {}, isDrawn = true): Promise<SessionBus> {
  const watcher = makeObject('/StatusNotifierWatcher', NAME, (method, [name]) => {
    if (method !== 'RegisterStatusNotifierItem') return undefined;
    heard(String(name));
    return ['', []];
  });
  const getProperties = () => ({ IsStatusNotifierHostRegistered: new Variant('b', isDrawn) });
  return joinDesktop(NAME, { ...watcher, getProperties });
}
