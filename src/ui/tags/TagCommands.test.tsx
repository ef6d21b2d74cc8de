import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { TagInput } from './TagInput';

vi.mock('../../api/plugins', async (original) => ({
  ...(await original<typeof import('../../api/plugins')>()),
  getExtensionPointCommands: async () => [{ pluginId: 'tagger', commandId: 'find', title: '找标签' }],
}));
afterEach(() => vi.unstubAllGlobals());

async function runCommand(value: string) {
  let finish = (_data: unknown) => {};
  const core = startFakeCore({
    'plugin-store:execute-command': () =>
      new Promise((resolve) => {
        finish = (data) => resolve({ success: true, data });
      }),
  });
  const onChange = vi.fn();
  const page = renderInPage(
    <TagInput
      value={value}
      onChange={onChange}
      maxTags={4}
      showSuggestions={false}
      noteContent="text"
      noteId={7}
    />,
  );
  const user = userEvent.setup();
  await user.click(await screen.findByRole('button', { name: '找标签' }));
  return { core, page, user, onChange, answer: (data: unknown) => act(async () => finish(data)) };
}

it('adds as many tags of a plugin as fit behind those typed meanwhile, and passes on what it has applied', async () => {
  const heard = vi.fn();
  window.addEventListener('plugin-note-updated', heard, { once: true });
  const { core, user, onChange, answer } = await runCommand('a');
  expect(core.asked('plugin-store:execute-command')).toEqual([
    ['tagger', 'find', { currentTags: ['a'], noteContent: 'text', noteId: 7 }],
  ]);
  await user.type(screen.getByRole('combobox'), 'b,');
  const result = { allTags: ['a', 'x,y', 3, 'c', 'd', 'e'], applied: true };
  await answer(result);
  expect(onChange).toHaveBeenLastCalledWith('a,b,c,d');
  expect(heard.mock.lastCall?.[0].detail).toEqual({ noteId: 7, result });
});

it('cuts off none of the tags that the note had', async () => {
  const { onChange, answer } = await runCommand('a,b,c,d,e');
  await answer({ allTags: ['f'] });
  expect(onChange).toHaveBeenLastCalledWith('a,b,c,d,e');
});

it('changes nothing once the field is gone', async () => {
  const { page, onChange, answer } = await runCommand('a');
  page.unmount();
  await answer({ allTags: ['b'] });
  expect(onChange).not.toHaveBeenCalled();
});
