import { expect, it, vi } from 'vitest';
import { renderEditor } from '../editor/renderEditor';

it('links a typed address of the program while other editors come and go', async () => {
  const warn = vi.spyOn(console, 'warn');
  const { editor } = renderEditor('');
  editor.commands.insertContent('example.com ');
  const other = renderEditor('');
  await vi.waitUntil(() => other.editor.isInitialized);
  other.unmount();
  await vi.waitUntil(() => other.editor.isDestroyed);

  editor.commands.insertContent('app://todo/7 ');
  expect(editor.view.dom.querySelector('a[href="app://todo/7"]')).not.toBeNull();
  expect(warn).not.toHaveBeenCalled();
});
