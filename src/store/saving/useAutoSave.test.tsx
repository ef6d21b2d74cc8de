/*
 * Runs the autosave hook against a `TestCore`, which records drafts and stored texts. Both tests
 * end the wait with `flushEditorSaves` instead of sitting out the 1500 ms. The first rerenders
 * between taking the functions and calling them; the second unmounts with a save still pending.
 */
import { renderHook } from '@testing-library/react';
import { StrictMode, useEffect } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { flushEditorSaves } from './saveBarrier';
import { TestCore } from './testCore';
import type { UnsavedText } from './UnsavedText';
import { useAutoSave } from './useAutoSave';

let core: TestCore;
beforeEach(() => {
  // The constructor stubs `appBridge`, so this has to come before a hook is rendered.
  core = new TestCore({ 1: 'stored' });
});
afterEach(() => vi.unstubAllGlobals());

const readChange = (content: string) => () => ({ noteId: 1, buildUpdates: () => ({ content }) });

it('keeps its functions and calls what was handed in last', async () => {
  const save = vi.fn();
  const { result, rerender } = renderHook(
    ({ text }) => useAutoSave(() => save(text), 1500, 5000, readChange(text)),
    { initialProps: { text: 'a' }, wrapper: StrictMode },
  );
  const { saveNow, debouncedSave } = result.current;
  rerender({ text: 'ab' });
  expect(result.current.saveNow).toBe(saveNow);
  debouncedSave();
  await flushEditorSaves();
  expect(save.mock.calls).toEqual([['ab']]);
  expect(core.stageDraft).toHaveBeenCalledWith(expect.objectContaining({ updates: { content: 'ab' } }));
});

it.each(['before', 'after'])(
  'lets an editor take its text along that cleans up %s the hook',
  async (when) => {
    const onLeave = vi.fn<(text?: UnsavedText) => void>();
    const save = vi.fn();
    const { result, unmount } = renderHook(() => {
      const leave = () => () => onLeave(autoSave.current?.releaseText());
      const autoSave: { current?: ReturnType<typeof useAutoSave> } = {};
      // React runs the effect cleanups of a component in their order of declaration, so this place
      // releases the text before the hook's own cleanup runs.
      if (when === 'before') useEffect(leave, []);
      autoSave.current = useAutoSave(save, 1500, 5000, readChange('mine'));
      if (when === 'after') useEffect(leave, []);
      return autoSave.current;
    });
    result.current.debouncedSave();
    unmount();
    expect(onLeave.mock.lastCall?.[0]?.latest.getUpdates()).toEqual({ content: 'mine' });
    await flushEditorSaves();
    expect(save).not.toHaveBeenCalled();
    // The draft of note 1 still says 'mine' while its stored text is 'stored', so it counts as a
    // copy.
    expect(core.getCopies(1)).toEqual(['mine']);
  },
);
