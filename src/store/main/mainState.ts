import type { AppUpdates } from './appUpdates';
import type { AssistantRequests } from './assistantRequests';
import type { Conversations } from './conversations';
import type { LibraryRequests } from './libraryRequests';
import type { Navigation } from './navigation';
import type { NoteState, TrashState } from './notes/noteState';
import type { PluginStoreSlice } from './pluginStore';
import type { SettingsCopy } from './settingsCopy';
import type { TimelineFilterSlice } from './timelineFilter';

/** Everything that the screens of one page share. Plugins reach it as well, under these names. */
export interface MainState
  extends SettingsCopy,
    NoteState,
    TrashState,
    Navigation,
    TimelineFilterSlice,
    Conversations,
    AssistantRequests,
    PluginStoreSlice,
    AppUpdates,
    LibraryRequests {}
