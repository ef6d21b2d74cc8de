import { type QuickPrompt, usePrefsStore } from '../../store/usePrefsStore';

export type DefaultPrompt = Omit<QuickPrompt, 'id'> & { readonly id?: string };

export type PromptScope = 'general' | 'note' | 'planning' | 'canvas';

export type QuickPrompts = ReturnType<typeof useQuickPrompts>;

/** The quick prompts of a scope. With the first change its whole list becomes the user's own. */
export function useQuickPrompts(scope: PromptScope, defaults: readonly DefaultPrompt[]) {
  const sets = usePrefsStore((state) => state.aiQuickPromptSets);
  const setPref = usePrefsStore((state) => state.setPref);
  const { [scope]: stored, ...otherSets } = sets;
  const list: readonly QuickPrompt[] = Array.isArray(stored)
    ? stored
    : defaults.map(({ id, label, prompt }, index) => ({ id: id ?? `preset-${index}`, label, prompt }));
  const store = (changed: readonly QuickPrompt[]) =>
    setPref('aiQuickPromptSets', { ...sets, [scope]: changed });

  return {
    list,
    isChanged: stored !== undefined,
    save: (entry: QuickPrompt) => {
      const position = list.findIndex(({ id }) => id === entry.id);
      store(position === -1 ? [...list, entry] : list.with(position, entry));
    },
    remove: (entry: QuickPrompt) => store(list.filter(({ id }) => id !== entry.id)),
    restoreDefaults: () => setPref('aiQuickPromptSets', otherSets),
  };
}
