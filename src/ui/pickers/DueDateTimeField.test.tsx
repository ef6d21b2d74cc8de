import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { DueDateTimeField, type DueDateTimeFieldProps } from './DueDateTimeField';

type Start = Partial<DueDateTimeFieldProps> & { readonly onEnter?: () => void };

function Form({ dateValue = '', timeValue = '', onEnter, ...props }: Start) {
  const [date, setDate] = useState(dateValue);
  const [time, setTime] = useState(timeValue);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a dialog that Enter confirms
    <div onKeyDown={(event) => event.key === 'Enter' && onEnter?.()}>
      <output>{`${date} ${time}`}</output>
      <DueDateTimeField
        {...props}
        dateValue={date}
        timeValue={time}
        onDateChange={setDate}
        onTimeChange={setTime}
      />
    </div>
  );
}

const chosen = () => screen.getByRole('status').textContent;
const button = (name: string) => screen.getByRole('button', { name });

it('picks a day of the neighbouring month at once', async () => {
  const user = userEvent.setup();
  renderInPage(<Form dateValue="2026-03-20" />);
  await user.click(button('截止日期'));
  expect(screen.getByText('2026年03月')).toBeTruthy();
  const days = screen.getAllByRole('button', { name: '4' });
  await user.click(days[days.length - 1] ?? document.body);
  expect(chosen()).toBe('2026-04-04 ');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('picks a day by keyboard, without confirming the dialog around it', async () => {
  const user = userEvent.setup();
  const onEnter = vi.fn();
  renderInPage(<Form dateValue="2026-03-30" onEnter={onEnter} />);
  button('截止日期').focus();
  await user.keyboard(' ');
  await user.keyboard('{ArrowDown}{ArrowLeft}');
  expect(screen.getByText('2026年04月')).toBeTruthy();
  await user.keyboard('{Enter}');
  expect(chosen()).toBe('2026-04-05 ');
  expect(onEnter).not.toHaveBeenCalled();
  expect(document.activeElement).toBe(button('截止日期'));
});

it('clears the time with the date', async () => {
  const user = userEvent.setup();
  renderInPage(<Form dateValue="2026-03-20" timeValue="18:30" />);
  await user.click(button('清除日期'));
  expect(chosen()).toBe(' ');
  expect(document.activeElement).toBe(button('截止日期'));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(button('截止时间')).toHaveProperty('disabled', true);
});

it('starts at nine, and takes what is typed within the clock', async () => {
  const user = userEvent.setup();
  const onEnter = vi.fn();
  renderInPage(<Form dateValue="2026-03-20" onEnter={onEnter} />);
  await user.click(button('截止时间'));
  await user.click(button('确定'));
  expect(chosen()).toBe('2026-03-20 09:00');

  await user.click(button('截止时间'));
  const minutes = screen.getByLabelText('分');
  await user.clear(minutes);
  await user.type(minutes, '75');
  expect(minutes).toHaveProperty('value', '59');
  await user.keyboard('{Enter}');
  expect(chosen()).toBe('2026-03-20 09:59');
  expect(onEnter).not.toHaveBeenCalled();

  await user.click(button('截止时间'));
  await user.click(button('14:00'));
  await user.keyboard('{Escape}');
  expect(chosen()).toBe('2026-03-20 09:59');

  await user.click(button('截止时间'));
  await user.keyboard('18{Tab}30{Enter}');
  expect(chosen()).toBe('2026-03-20 18:30');
});

it('takes a typed time with a click outside, but none that nobody has entered', async () => {
  const user = userEvent.setup();
  renderInPage(<Form dateValue="2026-03-20" />);
  const clickOutside = async () => {
    const backdrop = document.querySelector('.MuiBackdrop-root');
    await user.click(backdrop ?? document.body);
  };
  await user.click(button('截止时间'));
  await clickOutside();
  expect(chosen()).toBe('2026-03-20 ');

  await user.click(button('截止时间'));
  await user.keyboard('1530');
  await clickOutside();
  expect(chosen()).toBe('2026-03-20 15:30');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it.each([
  ['0930', '09:30'],
  ['930', '09:30'],
  ['9.30', '09:30'],
  ['9：30', '09:30'],
  ['130', '01:30'],
  ['245', '02:45'],
  ['1300', '13:00'],
  ['1205', '12:05'],
  ['12:5', '12:05'],
  ['1830', '18:30'],
  ['0130', '01:30'],
])('takes %s, typed at a stretch, for %s', async (typed, time) => {
  const user = userEvent.setup();
  renderInPage(<Form dateValue="2026-03-20" timeValue="18:00" />);
  await user.click(button('截止时间'));
  await user.keyboard(`${typed}{Enter}`);
  expect(chosen()).toBe(`2026-03-20 ${time}`);
});

it('has a time but no date for repeating todos', () => {
  renderInPage(<Form disableDate clearable={false} timeValue="08:00" />);
  expect(button('截止日期')).toMatchObject({ disabled: true, textContent: '选择日期' });
  expect(button('截止时间')).toHaveProperty('disabled', false);
  expect(screen.queryByRole('button', { name: /清除/ })).toBeNull();
});
