import { Variant } from '@jellybrick/dbus-next';
import type { Emit } from '../protocol';
import type { BusObject, Connect } from './SessionBus';

const SETTINGS: BusObject = {
  owner: 'org.freedesktop.portal.Desktop',
  path: '/org/freedesktop/portal/desktop',
  interface: 'org.freedesktop.portal.Settings',
};
const SECTION = 'org.freedesktop.appearance';
const SETTING = 'color-scheme';
const DARK = 1;
/** The window waits for its colours, and a portal that starts with the session can take long. */
const PATIENCE = 2000;

/** Whether the user prefers dark colours, and an event for each change. False where the desktop doesn't tell. */
export async function watchTheme(connect: Connect, emit: Emit): Promise<boolean> {
  const bus = await connect();
  if (!bus) return false;
  try {
    await bus.listen(
      SETTINGS,
      'SettingChanged',
      ([, setting, value]) => {
        if (setting === SETTING) emit('themeChanged', { isDark: isDark(value) });
      },
      SECTION,
    );
    const [value] = await bus.call(SETTINGS, 'Read', ['ss', [SECTION, SETTING]], PATIENCE);
    return isDark(value);
  } catch {
    return false;
  }
}

/** The portal wraps the value once in its signal and twice in its answer. */
function isDark(value: unknown): boolean {
  return value instanceof Variant ? isDark(value.value) : value === DARK;
}
