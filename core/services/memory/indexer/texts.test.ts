import { expect, it } from 'vitest';
import { todoRecord } from '../../../../common/testRecords';
import { describeInTimeZones } from '../../../../common/testTimeZones';
import { formatStoredTime } from '../../../utils/time/storedTime';
import { toPlainText } from './plainText';
import { todoItem } from './todoItem';
import { extractWhiteboardKnowledge } from './whiteboardKnowledge';

it('leaves the words of a note', () => {
  // The escaped "&amp;lt;" must lose one level only and come out as "&lt;". That holds because the
  // ampersand is decoded last.
  const note = '![图](a.png) <b>A</b>&nbsp;&amp;lt; <STYLE>p{}</style> data:image/png;base64,QQ== B\n\n\n\nC';
  expect(toPlainText(note)).toBe('A &lt; B\n\nC');
});

it('keeps what only begins like a picture or a tag', () => {
  // Only the picture that is complete goes. The one without its closing bracket and the lone "<"
  // stay.
  expect(toPlainText('![a] b ![c](d.png) 1 < 2 ![e](f')).toBe('![a] b 1 < 2 ![e](f');
});

it('tells the texts of a whiteboard and what its arrows join', () => {
  // The rectangle has no text itself; its name has to be found through the bound label.
  const box = (id: string, text: string) => [
    { id, type: 'rectangle', boundElements: [{ type: 'text', id: `${id} label` }] },
    { id: `${id} label`, type: 'text', text },
  ];
  const arrow = (to: string) => ({
    type: 'arrow',
    startBinding: { elementId: 'a' },
    endBinding: { elementId: to },
  });
  const gone = { id: 'c', type: 'text', text: '删了', isDeleted: true };
  // The arrow to the deleted element must give no relation, and the null must not break the
  // reading.
  const elements = [...box('a', ' 需求 '), ...box('b', '设计'), gone, arrow('b'), arrow('c'), null];
  expect(extractWhiteboardKnowledge(JSON.stringify({ elements }))).toBe('需求\n设计\n关系: 需求 → 设计');
  expect(extractWhiteboardKnowledge('no scene')).toBe('');
});

describeInTimeZones('the text of a todo', () => {
  // A bare date lasts until midnight, so 23:59 is on time and 00:00 is late. With a time, the very
  // minute still counts as on time. The last row is a UTC instant that must print as local 09:05.
  it.each([
    ['2025-03-07', '2025-03-07T23:59', '', '按时完成'],
    ['2025-03-07', '2025-03-08T00:00', '', '逾期完成'],
    ['2025-03-07T09:05:00', '2025-03-07T09:05', ' 09:05', '按时完成'],
    [new Date('2025-03-07T09:05').toISOString(), '2025-03-07T09:06', ' 09:05', '逾期完成'],
  ])('due %s and done %s', (due_date, done, time, verdict) => {
    const completed_at = formatStoredTime(new Date(done));
    const flags = { is_completed: 1, is_important: 1, is_urgent: 1 } as const;
    const todo = todoRecord({
      id: 1,
      content: '写季度报告',
      description: '<p>三页</p>',
      due_date,
      completed_at,
      ...flags,
    });
    expect(todoItem(todo).toText()).toBe(
      `待办任务: 写季度报告\n描述: 三页\n优先级: 紧急重要\n截止于 2025/03/07${time}\n状态: 已完成 (${verdict})`,
    );
  });
});
