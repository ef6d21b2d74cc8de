/*
 * Checks when EarlyWords hands over what was typed into its field and where the focus goes if
 * nothing opens. Each test passes in its own textarea, so that it can send keys to it and see
 * whether it still stands.
 */
import { fireEvent } from '@testing-library/react';
import { expect, it } from 'vitest';
import { EarlyWords } from './EarlyWords';

it('keeps its field while an input method has a key in hand or makes a word of it', async () => {
  const area = document.createElement('textarea');
  const words = new EarlyWords(undefined, area);
  // The page was busy, and hears of the key only now.
  const taken = words.take();
  fireEvent.keyDown(area, { key: 'Process', keyCode: 229 });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(area.isConnected).toBe(true);
  fireEvent.compositionUpdate(area, { data: '你' });
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(area.isConnected).toBe(true);
  area.value = '你好';
  fireEvent.compositionEnd(area);
  expect(await taken).toBe('你好');
  // The field is removed in a timeout, so it may still stand when the words have come.
  await expect.poll(() => area.isConnected).toBe(false);
});

it('hands its words over before the next key once their place has the keyboard', async () => {
  const area = document.createElement('textarea');
  const words = new EarlyWords(undefined, area);
  area.value = 'c';
  const place = document.body.appendChild(document.createElement('input'));
  // With the focus elsewhere `take` skips its pause, so it settles before even a timer set earlier
  // can run.
  place.focus();
  let hasNextKeyCome = false;
  setTimeout(() => {
    hasNextKeyCome = true;
  });
  expect(await words.take()).toBe('c');
  expect(hasNextKeyCome).toBe(false);
});

it.each([
  ['view', '<main></main>', 'main'],
  ['text', '<main><textarea>one</textarea></main>', 'main textarea'],
])('leads into the %s when nothing opens for the first field of a window', (_place, view, selector) => {
  document.body.innerHTML = `${view}<textarea id="first"></textarea>`;
  // Only undefined would bring in the constructor's default field, null would not.
  const area = document.querySelector<HTMLTextAreaElement>('#first') ?? undefined;
  area?.focus();
  new EarlyWords(undefined, area).giveUp();
  expect(document.activeElement).toBe(document.querySelector(selector));
});
