import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { NoteEditing } from '../note/NoteEditing';
import { MarkdownSourceArea } from './MarkdownSourceArea';
import { SourceText } from './SourceText';

it('indents at Tab, and lets the focus go on at a Tab right after Escape', () => {
  startFakeCore({});
  const editing = new NoteEditing(
    { updateNote: vi.fn(), findNote: () => undefined, togglePinNote: vi.fn() },
    vi.fn(),
  );
  renderInPage(
    <ErrorProvider>
      <MarkdownSourceArea editing={editing} source={new SourceText(editing)} />
    </ErrorProvider>,
  );
  const area = screen.getByRole('textbox');
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(false);
  fireEvent.keyDown(area, { key: 'Escape' });
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(true);
  fireEvent.keyDown(area, { key: 'Escape' });
  fireEvent.mouseDown(area);
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(false);
});
