/*
 * Checks the two custom properties on the root element of the page after a change of the
 * preferences, whether it comes through the store or from another window.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { usePrefsStore } from '../store/usePrefsStore';
import { useEditorPrefsCss } from './useEditorPrefsCss';

const editorStyle = () =>
  ['--zezar-editor-font-size', '--zezar-editor-max-width'].map((name) =>
    document.documentElement.style.getPropertyValue(name),
  );

it('hands text size and width to the editors, also when another window changes them', () => {
  renderHook(() => useEditorPrefsCss());
  expect(editorStyle()).toEqual(['1rem', 'none']);

  act(() => usePrefsStore.getState().setPref('editorWidth', 'readable'));
  expect(editorStyle()).toEqual(['1rem', '760px']);

  // Browsers fire `storage` in the windows that did not write, so the test writes the value and
  // then sends the event by hand.
  const stored = { state: { editorFontSize: 'large', editorWidth: 'full' }, version: 1 };
  localStorage.setItem('Zezar-prefs', JSON.stringify(stored));
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'Zezar-prefs' })));
  expect(editorStyle()).toEqual(['1.125rem', 'none']);

  // An unknown size falls back to `standard`, which gives 1rem again.
  localStorage.setItem('Zezar-prefs', JSON.stringify({ state: { editorFontSize: 'huge' }, version: 1 }));
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'Zezar-prefs' })));
  expect(editorStyle()[0]).toBe('1rem');
});
