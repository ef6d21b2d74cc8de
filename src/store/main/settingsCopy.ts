import type { WhiteboardStyle } from '../../../common/types/notes/whiteboard';
import type { SettingValues } from '../../../common/types/system/setting';
import { findBridge } from '../../api/bridge';
import { defaultLanguage, type LanguageCode } from '../../i18n/languages';
import { isMac } from './isMac';
import type { Setters, Slice } from './slice';

interface SettingsFields {
  readonly theme: 'light' | 'dark' | 'system';
  /** The accent colour of the interface. */
  readonly primaryColor: string;
  readonly whiteboardStyle: WhiteboardStyle;
  /** Always "mac" on macOS. */
  readonly titleBarStyle: 'mac' | 'windows';
  readonly language: LanguageCode;
  readonly userAvatar: string;
  readonly userName: string;
  readonly editorMode: 'wysiwyg' | 'markdown';
  /** Notes that open in a window of their own start as a small bar. */
  readonly defaultMinibarMode: boolean;
  readonly maskOpacity: 'none' | 'light' | 'medium' | 'heavy';
  readonly christmasMode: boolean;
  /** "none", the name of a texture, or "custom" for the wallpaper. */
  readonly backgroundPattern: string;
  readonly patternOpacity: number;
  readonly wallpaperPath: string;
  /** When the editor offers the assistant. */
  readonly aiPanelMode: 'selection' | 'contextmenu' | 'always' | 'disabled';
  /** Null stands for the built-in items, here and below. */
  readonly toolbarOrder: readonly string[] | null;
  readonly floatingPanelItems: readonly string[] | null;
  readonly contextMenuItems: readonly string[] | null;
}

/** The settings with which the screens work. The core keeps them: whoever changes one writes it there as well. */
export interface SettingsCopy extends SettingsFields, Setters<SettingsFields> {
  toggleTheme(): void;
  /** Copies what is stored. Without an answer the present values stay. */
  initializeSettings(): Promise<void>;
}

export const createSettingsCopy: Slice<SettingsCopy> = (set, get) => ({
  theme: 'system',
  primaryColor: '#1976d2',
  whiteboardStyle: 'neat',
  titleBarStyle: isMac ? 'mac' : 'windows',
  language: defaultLanguage,
  userAvatar: '',
  userName: '',
  editorMode: 'wysiwyg',
  defaultMinibarMode: false,
  maskOpacity: 'medium',
  christmasMode: false,
  backgroundPattern: 'none',
  patternOpacity: 1,
  wallpaperPath: '',
  aiPanelMode: 'selection',
  toolbarOrder: null,
  floatingPanelItems: null,
  contextMenuItems: null,

  setTheme: (theme) => set({ theme }),
  toggleTheme: () => set({ theme: get().theme === 'light' ? 'dark' : 'light' }),
  setPrimaryColor: (primaryColor) => set({ primaryColor }),
  setWhiteboardStyle: (style) => set({ whiteboardStyle: toWhiteboardStyle(style) }),
  setTitleBarStyle: (titleBarStyle) => {
    if (!isMac) set({ titleBarStyle });
  },
  setLanguage: (language) => set({ language }),
  setUserAvatar: (userAvatar) => set({ userAvatar }),
  setUserName: (userName) => set({ userName }),
  setEditorMode: (editorMode) => set({ editorMode }),
  setDefaultMinibarMode: (defaultMinibarMode) => set({ defaultMinibarMode }),
  setMaskOpacity: (maskOpacity) => set({ maskOpacity }),
  setChristmasMode: (christmasMode) => set({ christmasMode }),
  setBackgroundPattern: (backgroundPattern) => set({ backgroundPattern }),
  setPatternOpacity: (patternOpacity) => set({ patternOpacity }),
  setWallpaperPath: (wallpaperPath) => set({ wallpaperPath }),
  setAiPanelMode: (aiPanelMode) => set({ aiPanelMode }),
  setToolbarOrder: (toolbarOrder) => set({ toolbarOrder }),
  setFloatingPanelItems: (floatingPanelItems) => set({ floatingPanelItems }),
  setContextMenuItems: (contextMenuItems) => set({ contextMenuItems }),

  initializeSettings: async () => {
    try {
      const answer = await findBridge()?.settings?.getAll();
      const stored = answer?.success && answer.data ? readSettings(answer.data) : {};
      set(isMac ? { ...stored, titleBarStyle: 'mac' } : stored);
    } catch (error) {
      console.error('Failed to load settings:', error);
    }
  },
});

/** For a style that comes from outside. */
export function toWhiteboardStyle(style: unknown): WhiteboardStyle {
  return style === 'sketchy' ? 'sketchy' : 'neat';
}

type Reading = readonly [field: keyof SettingsFields, read: (value: unknown) => unknown];

// A synchronised setting or one out of a backup can hold anything, and the window can't draw with it.
const toText = (value: unknown) => (typeof value === 'string' ? value : '');
const toNames = (value: unknown) =>
  Array.isArray(value) ? value.filter((name) => typeof name === 'string') : null;

/** These are texts, and an empty one says nothing. */
const FILLED = {
  theme: ['theme', toText],
  customThemeColor: ['primaryColor', toText],
  titleBarStyle: ['titleBarStyle', toText],
  language: ['language', toText],
  whiteboardStyle: ['whiteboardStyle', toWhiteboardStyle],
  maskOpacity: ['maskOpacity', toText],
  backgroundPattern: ['backgroundPattern', toText],
  editorMode: ['editorMode', toText],
  aiPanelMode: ['aiPanelMode', toText],
} satisfies Record<string, Reading>;

type FilledField = 'primaryColor' | keyof typeof FILLED;

/** The user can empty these. */
const PRESENT: Readonly<Record<Exclude<keyof SettingsFields, FilledField>, Reading>> = {
  userAvatar: ['userAvatar', toText],
  userName: ['userName', toText],
  wallpaperPath: ['wallpaperPath', toText],
  defaultMinibarMode: ['defaultMinibarMode', Boolean],
  christmasMode: ['christmasMode', Boolean],
  patternOpacity: ['patternOpacity', Number],
  toolbarOrder: ['toolbarOrder', toNames],
  floatingPanelItems: ['floatingPanelItems', toNames],
  contextMenuItems: ['contextMenuItems', toNames],
};

function readSettings(stored: SettingValues): Partial<SettingsFields> {
  const readings = [
    ...Object.entries(FILLED).filter(([name]) => toText(stored[name])),
    ...Object.entries(PRESENT).filter(([name]) => Object.hasOwn(stored, name)),
  ];
  // Any word can stand for a choice, and its readers bear that.
  return Object.fromEntries(
    readings.map(([name, [field, read]]) => [field, read(stored[name])]),
  ) as Partial<SettingsFields>;
}
