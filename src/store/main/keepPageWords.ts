import { isRecord } from '../../../common/isRecord';
import { findBridge } from '../../api/bridge';
import { useBookmarkStore } from '../useBookmarkStore';
import { type Prefs, usePrefsStore } from '../usePrefsStore';

const SETTING = 'words_of_pages';
const PAUSE_MS = 2000;

/**
 * The user's own prompts and bookmarks stand in the storage of the pages, which no backup holds. So the database has a copy, which
 * comes back where the pages have none: on a new computer.
 */
export async function keepPageWords(): Promise<void> {
  const settings = findBridge()?.settings;
  if (!settings) return;
  const answer = await settings.get(SETTING).catch(() => undefined);
  if (!answer) return; // Without knowing the copy, it must not be written over.
  const copy = readCopy(answer.success ? answer.data : undefined);
  const prompts = usePrefsStore.getState().aiQuickPromptSets;
  if (isEmpty(prompts) && isRecord(copy.prompts)) {
    usePrefsStore.getState().setPref('aiQuickPromptSets', copy.prompts as Prefs['aiQuickPromptSets']);
  }
  if (isEmpty(useBookmarkStore.getState().bookmarks)) useBookmarkStore.getState().bringBack(copy.bookmarks);

  let written = JSON.stringify(copy);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const write = () => {
    const { aiQuickPromptSets } = usePrefsStore.getState();
    const words = JSON.stringify({
      prompts: aiQuickPromptSets,
      bookmarks: useBookmarkStore.getState().bookmarks,
    });
    if (words === written) return;
    written = words;
    settings.set(SETTING, words).catch((error: unknown) => console.warn('[store] 副本未能保存:', error));
  };
  const writeSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(write, PAUSE_MS);
  };
  usePrefsStore.subscribe(writeSoon);
  useBookmarkStore.subscribe(writeSoon);
  writeSoon();
}

function readCopy(stored: unknown): { readonly prompts?: unknown; readonly bookmarks?: unknown } {
  if (isRecord(stored)) return stored;
  try {
    const copy: unknown = JSON.parse(String(stored));
    return isRecord(copy) ? copy : {};
  } catch {
    return {};
  }
}

function isEmpty(words: object): boolean {
  return Object.keys(words).length === 0;
}
