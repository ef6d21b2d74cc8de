import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import type { SystemAbilities } from '../../../common/types/system/window';
import type { LocalValues } from '../frame/localValues';
import type { SettingsPageModel } from '../frame/SettingsPageModel';

export const SettingsPageContext = createContext<SettingsPageModel | null>(null);

/** What a tab can ask of the page around it. The functions stay the same, and may be taken out of it. */
export function useSettingsPage(): SettingsPageModel {
  const page = useContext(SettingsPageContext);
  if (!page) throw new Error('useSettingsPage must be used within the settings page');
  return page;
}

/** A setting of the database as its control shows it: the new value already while it is being saved. */
export function useSetting<Key extends keyof LocalValues>(key: Key): LocalValues[Key] {
  return useStore(useSettingsPage().state, ({ values }) => values[key]);
}

/** Whether the stored values have arrived. Until then, and after a failed load, `useSetting` tells defaults. */
export function useAreSettingsLoaded(): boolean {
  return useStore(useSettingsPage().state, ({ isLoaded }) => isLoaded);
}

/** What the desktop can do on this computer. */
export function useSystemAbilities(): SystemAbilities {
  return useStore(useSettingsPage().state, ({ abilities }) => abilities);
}

/** "win32", "darwin" or "linux"; "unknown" until the core has told. */
export function usePlatform(): string {
  return useStore(useSettingsPage().state, ({ platform }) => platform);
}
