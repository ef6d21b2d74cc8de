/*
 * Types on a page whose panel is still loading and looks where the letters, Enter, Tab and Escape
 * arrive. `openLate` puts a selected note under the keyboard and renders an open `LatePanel`
 * around a lazy `Panel`, whose module comes only when the test calls `load`. What is typed until
 * then has to wait in early words. Afterwards the values of the two fields, the shared `commands`
 * and the focus show the result.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { lazy, useState } from 'react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { pause } from '../../utils/time/pause';
import { takeHomeless } from './EarlyWords';
import { LatePanel } from './LatePanel';

const commands: string[] = [];

beforeEach(() => {
  commands.length = 0;
  // Never calls back, so only opening the panel can start its loading here.
  vi.stubGlobal('requestIdleCallback', () => 0);
  vi.stubGlobal('cancelIdleCallback', () => {});
  // The test's document can't edit by itself.
  document.execCommand = (_command, _ui, text = '') => {
    // Appends at the end and ignores the caret, which is enough for words that arrive in their
    // order.
    const field = document.activeElement;
    if (field instanceof HTMLTextAreaElement) field.value += text;
    return true;
  };
});
afterEach(() => Reflect.deleteProperty(document, 'execCommand'));

function Panel({ isOpen }: { readonly isOpen: boolean }) {
  return (
    isOpen && (
      <div role="dialog">
        <textarea
          // biome-ignore lint/a11y/noAutofocus: a panel takes the focus when it opens
          autoFocus
          aria-label="question"
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && commands.push(currentTarget.value)}
        />
        <button type="button">send</button>
        <textarea aria-label="details" />
      </div>
    )
  );
}

/** With a note whose text is selected, and a panel that is loaded when the answered function is called. */
async function openLate() {
  const note = document.createElement('textarea');
  note.value = 'precious';
  document.body.append(note);
  onTestFinished(() => note.remove());
  note.select();
  note.focus();
  // Does nothing until React first renders `Late`, whose promise then puts its own `resolve` here.
  let load: (module: { readonly default: typeof Panel }) => void = () => {};
  const Late = lazy(() => new Promise<{ readonly default: typeof Panel }>((resolve) => (load = resolve)));
  function Page() {
    const [isOpen, setOpen] = useState(true);
    return (
      <>
        <button type="button" onClick={() => setOpen(true)} />
        <LatePanel isOpen={isOpen} onClose={() => setOpen(false)}>
          <Late isOpen={isOpen} />
        </LatePanel>
      </>
    );
  }
  await act(async () => renderInPage(<Page />));
  const finish = async () => {
    await act(async () => load({ default: Panel }));
    await pause(20); // The words are taken a moment later.
  };
  return { note, load: finish, user: userEvent.setup() };
}

it('types into the panel what came before it stood, with its Enter and Tab', async () => {
  const { note, load, user } = await openLate();
  // Split at the signs of the keys, this is "one", Enter with "two", and Tab with "three". The
  // Enter is pressed when the field holds "one", and as a dispatched event it adds no line break,
  // hence "onetwo".
  await user.keyboard('one{Enter}two{Tab}three');
  await load();
  expect(note.value).toBe('precious');
  expect(commands).toEqual(['one']);
  expect(screen.getByLabelText('question')).toMatchObject({ value: 'onetwo' });
  expect(screen.getByLabelText('details')).toMatchObject({ value: 'three' });
});

it('lets Escape call the panel off, and gives the keyboard back to the note', async () => {
  const { note, load, user } = await openLate();
  await user.keyboard('one{Escape}');
  expect(document.activeElement).toBe(note);
  // The module arrives while `isOpen` is false, so `Panel` draws nothing and takes no focus.
  await load();
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(document.activeElement).toBe(note);
  // No other place gets them.
  expect(takeHomeless()).toBe('');
  // The nameless button opens it again. `LatePanel` now hands over the words it kept, and types
  // them at once since the panel's code is there.
  await user.click(screen.getByRole('button', { name: '' }));
  expect(screen.getByLabelText('question')).toMatchObject({ value: 'one' });
});
