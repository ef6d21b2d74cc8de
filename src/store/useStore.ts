import { create } from 'zustand';
import { devtools } from 'zustand/middleware';
import { createAppUpdates } from './main/appUpdates';
import { createAssistantRequests } from './main/assistantRequests';
import { createConversations } from './main/conversations';
import { createLibraryRequests } from './main/libraryRequests';
import type { MainState } from './main/mainState';
import { createNavigation } from './main/navigation';
import { createNoteEdits } from './main/notes/noteEdits';
import { createNoteLoading } from './main/notes/noteLoading';
import { createNotePushes } from './main/notes/notePushes';
import { createNoteTitles } from './main/notes/noteTitles';
import { createTrash } from './main/notes/trash';
import { createPluginStore } from './main/pluginStore';
import { createSettingsCopy } from './main/settingsCopy';
import { createFieldSelector } from './main/storedFields';
import { createTimelineFilter } from './main/timelineFilter';
import { StoredItem } from './StoredItem';

const item = new StoredItem({ name: 'Zezar-theme-settings' });

/** The state that all screens of the page share. Each window has its own. */
export const useStore = create<MainState>()(
  devtools(
    (set, get) => ({
      ...item.layOver<MainState>({
        ...createSettingsCopy(set, get),
        ...createNoteLoading(set, get),
        ...createNoteEdits(set, get),
        ...createNoteTitles(set, get),
        ...createNotePushes(set, get),
        ...createTrash(set, get),
        ...createNavigation(set, get),
        ...createTimelineFilter(set, get),
        ...createConversations(set, get),
        ...createAssistantRequests(set, get),
        ...createPluginStore(set, get),
        ...createAppUpdates(set, get),
        ...createLibraryRequests(set, get),
      }),
      ...readServedTheme(),
    }),
    { name: 'Zezar-store', enabled: true },
  ),
);

item.follow(useStore, createFieldSelector());

/** The core marks the page with a chosen theme, which can be newer than what this browser has stored. */
function readServedTheme(): Partial<Pick<MainState, 'theme'>> {
  // Some of what uses the store also runs without a page.
  const theme = typeof document === 'undefined' ? undefined : document.documentElement.dataset.theme;
  return theme === 'light' || theme === 'dark' ? { theme } : {};
}
