/*
 * Captures what copyMarkdown hands to a faked clipboard and compares the plain text form.
 */
import { expect, it, vi } from 'vitest';
import { readBytes } from '../../utils/media/readBytes';
import { copyMarkdown } from './copyMarkdown';

// The title is taken literally, so its asterisks stay, while the escaped ones in the body lose
// their backslashes and the task loses its link.
it('copies a stored text as it reads, with its code, and tasks without their todos', async () => {
  const copied: Record<string, Blob>[] = [];
  vi.stubGlobal('ClipboardItem', function Item(forms: Record<string, Blob>) {
    copied.push(forms);
  });
  Object.assign(navigator, { clipboard: { write: vi.fn() } });
  await copyMarkdown('1*2*3', '```js\na\n```\n\n- [ ] [b](app://todo/1)\n\n3\\*4\\*5');
  vi.unstubAllGlobals();
  const text = new TextDecoder().decode(await readBytes(copied[0]?.['text/plain'] as Blob));
  expect(text).toBe('1*2*3\n\n```js\na\n```\n\n- [ ] b\n\n3*4*5');
});
