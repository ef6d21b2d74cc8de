import { cutText } from '../../../common/cutText';
import { type QuickPrompt, usePrefsStore } from '../../store/usePrefsStore';
import { confirmAction } from '../../ui/notify/notify';

export type DefaultPrompt = Omit<QuickPrompt, 'id'> & { readonly id?: string };

export type PromptScope = 'general' | 'note' | 'planning' | 'canvas';

export type QuickPrompts = ReturnType<typeof useQuickPrompts>;

const LONGEST_NAMES = 60;

/** The quick prompts of a scope. With the first change its whole list becomes the user's own. */
export function useQuickPrompts(scope: PromptScope, defaults: readonly DefaultPrompt[]) {
  const stored = usePrefsStore((state) => state.aiQuickPromptSets[scope]);
  const presets = defaults.map(({ id, label, prompt }, index) => ({
    id: id ?? `preset-${index}`,
    label,
    prompt,
  }));
  const listOf = (entries: unknown): readonly QuickPrompt[] => (Array.isArray(entries) ? entries : presets);
  const list = listOf(stored);
  /** Goes by what is there now: another window can have added some, also while a question stands. */
  const change = (edit: (current: readonly QuickPrompt[]) => readonly QuickPrompt[] | undefined) => {
    const { aiQuickPromptSets, setPref } = usePrefsStore.getState();
    const { [scope]: current, ...others } = aiQuickPromptSets;
    const changed = edit(listOf(current));
    setPref('aiQuickPromptSets', changed ? { ...others, [scope]: changed } : others);
  };

  /** What the user has written stands nowhere else, so it asks before that goes. */
  const mayDiscard = (entries: readonly QuickPrompt[], action: string): boolean | Promise<boolean> => {
    const own = entries.filter(({ prompt }) => !defaults.some((preset) => preset.prompt === prompt));
    if (own.length === 0) return true;
    const names = cutText(own.map(({ label }) => `「${label}」`).join(''), LONGEST_NAMES);
    return confirmAction({
      title: `${action}快捷方式`,
      message: `你写的${names}将被删除，无法恢复。`,
      confirmText: action,
      danger: true,
    });
  };

  return {
    list,
    isChanged: stored !== undefined,
    save: (entry: QuickPrompt) =>
      change((current) => {
        const position = current.findIndex(({ id }) => id === entry.id);
        return position === -1 ? [...current, entry] : current.with(position, entry);
      }),
    remove: async (entry: QuickPrompt) => {
      if (await mayDiscard([entry], '删除')) change((current) => current.filter(({ id }) => id !== entry.id));
    },
    restoreDefaults: async () => {
      if (await mayDiscard(list, '恢复默认')) change(() => undefined);
    },
  };
}
