import { describe, expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { completeChange } from './completeChange';
import { changeRepeatRule, describeRepeatRule, readInterval, toggleWeekday } from './repeatRule';
import {
  changesToTodo,
  formValuesToTodo,
  keepTyped,
  type RepeatRule,
  type TodoFormValues,
  todoToFormValues,
} from './todoFormValues';
import { todoValidationSchema, validationErrorsToFields } from './todoValidation';

type Fields = Partial<TodoFormValues>;
/**
 * The content is filled in because an empty one would add its own error to each validation case.
 */
const form = (fields: Fields): TodoFormValues => ({ ...todoToFormValues(), content: 'Write', ...fields });

// An empty object means that no rule is broken. "12:60" without a date breaks both rules for the
// time, and the expected message is the one about the format, as that rule comes first.
it.each<[Fields, object]>([
  [{ due_date: '2024-02-29', due_time: '23:59', repeat_type: 'weekly' }, {}],
  [{ content: '  ' }, { content: '待办内容不能为空' }],
  [{ due_date: '2025-02-30' }, { due_date: '请选择有效的截止日期' }],
  [{ due_date: '2025-03-01', due_time: '9:30' }, { due_time: '请选择有效的截止时间' }],
  [{ due_date: '2025-03-01', due_time: '25:00' }, { due_time: '请选择有效的截止时间' }],
  [{ due_time: '12:60' }, { due_time: '请选择有效的截止时间' }],
  [{ due_time: '09:30' }, { due_time: '请选择截止时间前请先选择日期' }],
  [{ repeat_type: 'daily' }, { due_date: '设置重复前请先选择截止日期' }],
])('validates %o', (fields, errors) => {
  expect(validationErrorsToFields(todoValidationSchema.validate(form(fields)))).toEqual(errors);
});

// Each row holds the change, the date already in the form, and what must be added to the change.
// Today is fixed at 2026-03-10, so that day appears where a missing date is filled in.
it.each<[Fields, string, Fields]>([
  [{ due_date: '' }, '2026-01-01', { due_time: '' }],
  [{ due_time: '09:30' }, '', { due_date: '2026-03-10' }],
  [{ due_time: '' }, '', {}],
  [{ repeat_type: 'weekly' }, '', { due_date: '2026-03-10' }],
  [{ repeat_type: 'weekly' }, '2026-01-01', { due_date: '2026-01-01' }],
  [{ repeat_type: 'none' }, '', { due_date: '' }],
])('completes the change %o of a form due on "%s"', (change, due_date, added) => {
  expect(completeChange(change, form({ due_date }), '2026-03-10')).toEqual({ ...change, ...added });
});

it.each([null, '2026-03-10', '2026-03-10T23:30:00.000Z'])(
  'stores the due date %s as it found it',
  (due_date) => {
    expect(formValuesToTodo(todoToFormValues(todoRecord({ id: 1, due_date }))).due_date).toBe(due_date);
  },
);

// Fields that form one whole are sent together. A new interval takes the type and the days with
// it, and a cleared time sends `due_date`, because date and time are stored as one value: here the
// day alone is left.
it.each<[Fields, object | undefined]>([
  [{}, undefined],
  [{ content: 'Read' }, { content: 'Read' }],
  [{ due_time: '' }, { due_date: '2026-03-10' }],
  [{ repeat_interval: 3 }, { repeat_type: 'weekly', repeat_interval: 3, repeat_days: '1' }],
])('sends a change %o as %o', (fields, sent) => {
  const stored = form({
    due_date: '2026-03-10',
    due_time: '09:00',
    repeat_type: 'weekly',
    repeat_interval: 2,
    repeat_days: '1',
  });
  expect(changesToTodo({ ...stored, ...fields }, stored)).toEqual(sent);
});

// All rows start from 2026-03-10 09:00. In the first, the typed 10:00 moves along to the new day.
// In the second, the newer values have no date, so the typed pair stays whole. In the third, the
// user has cleared the date, and a newer one does not bring it back.
it.each([
  ['2026-03-10 10:00', '2026-03-11 09:00', '2026-03-11 10:00'],
  ['2026-03-10 10:00', ' ', '2026-03-10 10:00'],
  [' ', '2026-03-11 09:00', ' '],
])('shows, once "%s" is typed and "%s" stored, "%s"', (typed, newer, shown) => {
  const due = (text: string) => {
    // A single space splits into two empty strings, which stands for a form without date and time.
    const [due_date = '', due_time = ''] = text.split(' ');
    return form({ due_date, due_time });
  };
  expect(keepTyped(due(typed), due('2026-03-10 09:00'), due(newer))).toEqual(due(shown));
});

it('shows a name of two lines in one', () => {
  expect(todoToFormValues(todoRecord({ id: 1, content: 'Buy\nmilk' })).content).toBe('Buy milk');
});

describe('a repeat rule', () => {
  const weekly: RepeatRule = { repeat_type: 'weekly', repeat_interval: 2, repeat_days: '3' };

  // Each row is laid over the weekly rule. The monthly one still carries the "3" in its days, but
  // the text names weekdays for the weekly type alone.
  it.each<[Partial<RepeatRule>, string]>([
    [{ repeat_type: 'none' }, '不重复'],
    [{ repeat_type: 'daily', repeat_interval: 1 }, '每天'],
    [{ repeat_type: 'monthly' }, '每2月'],
    [{ repeat_days: '' }, '每2周'],
    [{ repeat_interval: 1, repeat_days: '1,7' }, '每周的周一、周日'],
    [{ repeat_type: 'custom' }, '自定义'],
  ])('reads %o as %s', (fields, text) => {
    expect(describeRepeatRule({ ...weekly, ...fields })).toBe(text);
  });

  it('keeps its weekdays sorted, and forgets them with another type', () => {
    expect(toggleWeekday(weekly, 1).repeat_days).toBe('1,3');
    expect(toggleWeekday(weekly, 3).repeat_days).toBe('');
    // Choosing no repeat sets the interval to null and the days to "". Going back to weekly
    // therefore starts at 1 and not at the former 2.
    const none = changeRepeatRule(weekly, { repeat_type: 'none' });
    expect(changeRepeatRule(none, { repeat_type: 'weekly' })).toEqual({
      repeat_type: 'weekly',
      repeat_interval: 1,
      repeat_days: '',
    });
    // Due on the last day of February, and then on the 31st again.
    const monthly: RepeatRule = { repeat_type: 'monthly', repeat_interval: 1, repeat_days: '31' };
    // The type stays the same, so the 31 must survive a new interval. As weekly it would be no
    // weekday, and the days are emptied.
    expect(changeRepeatRule(monthly, { repeat_interval: 2 }).repeat_days).toBe('31');
    expect(changeRepeatRule(monthly, { repeat_type: 'weekly' }).repeat_days).toBe('');
  });

  it('has an interval that the calendar can follow', () => {
    // `map` also hands over the index, which does no harm because `readInterval` takes just one
    // parameter.
    expect(['', '0', '-4', 'x', '2.7', '9999'].map(readInterval)).toEqual([1, 1, 1, 1, 2, 365]);
  });
});
