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

/** The number under which a panel knows an entry of the icon's menu. */
export async function findMenuEntry(
  panel: SessionBus,
  owner: string,
  label: string,
): Promise<number | undefined> {
  const menu = { owner, path: '/Menu', interface: 'com.canonical.dbusmenu' };
  const [entries] = await panel.call(menu, 'GetGroupProperties', ['aias', [[], []]]);
  const list = entries as [id: number, properties: Record<string, Variant>][];
  return list.find(([, properties]) => properties.label?.value === label)?.[0];
}
