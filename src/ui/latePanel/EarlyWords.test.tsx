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
  await expect.poll(() => area.isConnected).toBe(false);
});

it('leads into the view when nothing opens for the first field of a window', () => {
  document.body.innerHTML = '<main></main><textarea></textarea>';
  const area = document.querySelector('textarea') ?? undefined;
  area?.focus();
  new EarlyWords(undefined, area).giveUp();
  expect(document.activeElement).toBe(document.querySelector('main'));
});
