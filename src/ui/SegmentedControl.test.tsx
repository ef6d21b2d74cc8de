/*
 * Checks the segmented control from outside, by roles and names as a screen reader meets them:
 * which segment counts as pressed, when a choice is reported, and where the names of icon-only
 * segments come from.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../theme/renderInPage';
import { SegmentedControl } from './SegmentedControl';

/**
 * One plain option, one whose empty tooltip replaces the label as a tooltip, and one that can't be
 * pressed.
 */
const options = [
  { value: 1, label: 'Day' },
  { value: 7, label: 'Week', tooltip: '' },
  { value: 30, label: 'Month', disabled: true },
];

it('tells what is chosen anew, and nothing for the segment that is chosen already', async () => {
  const onChange = vi.fn();
  const user = userEvent.setup();
  const { rerender } = renderInPage(<SegmentedControl options={options} value={1} onChange={onChange} />);
  await user.click(screen.getByRole('button', { name: 'Day', pressed: true }));
  expect(onChange).not.toHaveBeenCalled();
  await user.click(screen.getByRole('button', { name: 'Week', pressed: false }));
  expect(onChange.mock.calls).toEqual([[7]]);

  // No option has the value 99, so none may look chosen.
  rerender(<SegmentedControl options={options} value={99} onChange={onChange} />);
  expect(screen.queryByRole('button', { pressed: true })).toBeNull();
});

it('names segments that show only icons', async () => {
  const user = userEvent.setup();
  renderInPage(<SegmentedControl options={options} value={1} onChange={() => {}} iconOnly />);
  // This option brings no tooltip, so its label has to step in.
  await user.hover(screen.getByRole('button', { name: 'Day' }));
  expect((await screen.findByRole('tooltip')).textContent).toBe('Day');
  // One element carries the name, not the button and its wrapper.
  expect(screen.getAllByLabelText('Month')).toHaveLength(1);
});
