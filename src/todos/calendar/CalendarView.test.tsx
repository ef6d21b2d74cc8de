/*
 * Mounts a month over a fake core, drags a chip between days and checks which changes of the due
 * date were sent.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { startTodoCore } from '../testTodoCore';
import { CalendarView } from './CalendarView';

it('leaves a repeating todo alone that was dragged from a day on which it was done, and put back there', async () => {
  const done = { due_date: '2026-03-20', repeat_type: 'weekly', completions: '["2026-03-13"]' } as const;
  const core = startTodoCore([todoRecord({ id: 1, content: 'bins', ...done })]);
  const ignore = () => {};
  renderInPage(
    <ErrorProvider>
      <CalendarView
        showCompleted
        currentDate={new Date(2026, 2, 1)}
        selectedDate={null}
        onDateChange={ignore}
        onSelectedDateChange={ignore}
        onTodoSelect={ignore}
        onTodoUpdated={ignore}
      />
    </ErrorProvider>,
  );
  // The first match is the chip on the 13th, which comes before the one on the 20th. The fallback
  // is for the type checker, since findAllByText rejects when it finds nothing.
  const [tick = document.body] = await screen.findAllByText('bins');
  const dataTransfer = { types: [], setData: ignore };
  // The drop on the 13th must send nothing and the one on the 15th a single update. The second
  // also shows that dragging works at all, and as the lengths are compared too, a request from the
  // first would fail the check.
  for (const day of [13, 15]) {
    fireEvent.dragStart(tick, { dataTransfer });
    fireEvent.drop(screen.getByLabelText(`3月${day}日`), { dataTransfer });
  }
  await expect.poll(() => core.asked('todo:update')).toMatchObject([[1, { due_date: '2026-03-15' }]]);
});
