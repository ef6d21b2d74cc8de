import { create } from 'zustand';
import { StoredItem } from './StoredItem';

export interface QuickPrompt {
  readonly id: string;
  readonly label: string;
  readonly prompt: string;
}

/** What the user prefers on this computer. It is neither in the database nor synchronised. */
export interface Prefs {
  /** The first-run tour was closed. */
  readonly onboardingSeen: boolean;
  /** The user's own prompts; a scope that is missing has its built-in ones. */
  readonly aiQuickPromptSets: Readonly<Record<string, readonly QuickPrompt[]>>;
  readonly editorFontSize: keyof typeof EDITOR_FONT_SIZES;
  readonly editorWidth: 'full' | 'readable';
  readonly editorShowWordCount: boolean;
  readonly editorShowReadingTime: boolean;
  readonly noteListPreview: boolean;
  readonly noteListTime: 'relative' | 'absolute';
  readonly todoDefaultView: 'quadrant' | 'focus';
  readonly todoShowCompleted: boolean;
  readonly todoSortBy: 'priority' | 'dueDate' | 'createdAt';
  readonly todoDefaultDue: 'none' | 'today';
  readonly externalFileMode: 'preview' | 'edit';
  readonly autoCheckUpdates: boolean;
}

interface PrefsStore extends Prefs {
  setPref<Name extends keyof Prefs>(name: Name, value: Prefs[Name]): void;
}

/** Any other stored size shows as "standard". */
export const EDITOR_FONT_SIZES = { small: '0.9375rem', standard: '1rem', large: '1.125rem' } as const;
export const EDITOR_READABLE_WIDTH = '760px';

const DEFAULTS: Prefs = {
  onboardingSeen: false,
  aiQuickPromptSets: {},
  editorFontSize: 'standard',
  editorWidth: 'full',
  editorShowWordCount: true,
  editorShowReadingTime: true,
  noteListPreview: true,
  noteListTime: 'relative',
  todoDefaultView: 'quadrant',
  todoShowCompleted: false,
  todoSortBy: 'priority',
  todoDefaultDue: 'none',
  externalFileMode: 'preview',
  autoCheckUpdates: true,
};

const ITEM_NAME = 'Zezar-prefs';
const item = new StoredItem({ name: ITEM_NAME, version: 1 });

export const usePrefsStore = create<PrefsStore>()((set) => ({
  ...item.layOver(DEFAULTS),
  setPref: (name, value) => set({ [name]: value }),
}));

const followed = item.follow(usePrefsStore, ({ setPref, ...prefs }) => prefs);

/** Takes over what another window has stored. The store does so by itself as soon as it hears of it. */
const reloadPrefs = followed.reload;

// A change in the settings shows in every open window at once.
globalThis.addEventListener?.('storage', (event) => {
  if (event.key === ITEM_NAME) reloadPrefs();
});
