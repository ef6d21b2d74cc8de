// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest';
import { insertTextAtCursor } from './insertTextAtCursor';

/**
 * The selection comes last because setting the value moves the cursor.
 */
function makeArea(text: string, start: number, end: number): HTMLTextAreaElement {
  const area = document.createElement('textarea');
  document.body.append(area);
  area.value = text;
  area.setSelectionRange(start, end);
  return area;
}

// The command is set on the document itself, so it would otherwise stay for the next test, which
// needs it to be absent.
afterEach(() => Reflect.deleteProperty(document, 'execCommand'));

it('leaves the insertion to the text area, as a step that can be undone', () => {
  const area = makeArea('abc', 1, 2);
  // Reads the HTML as a browser would: without escaping, `<b>` would vanish as a tag.
  document.execCommand = (_command, _ui, html = '') => {
    area.setRangeText(new DOMParser().parseFromString(html, 'text/html').body.textContent);
    return true;
  };
  const onFallback = vi.fn();
  expect(insertTextAtCursor(area, '<b>\n&amp;', { onFallback })).toEqual({
    start: 1,
    end: 2,
    success: true,
    nextValue: 'a<b>\n&amp;c',
  });
  expect(onFallback).not.toHaveBeenCalled();
});

// Calling the absent command throws, which leads to the fallback. The value comes from `getValue`,
// hence the `d`, and `$&` must not act as a replacement pattern.
it('hands over the new text where the text area cannot insert it', () => {
  const nextValue = 'a$&cd';
  const onFallback = vi.fn();
  const insertion = insertTextAtCursor(makeArea('abc', 1, 2), '$&', { getValue: () => 'abcd', onFallback });
  expect(insertion).toEqual({ start: 1, end: 2, success: false, nextValue });
  expect(onFallback).toHaveBeenCalledWith(nextValue);
});
