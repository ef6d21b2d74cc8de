/*
 * Feeds `joinDrawings` a base and two changed states of a drawing, each as JSON, and compares the
 * elements that come out. The same states go to `changeSameShape`, which must be true only where
 * both sides change one thing in ways that cannot both be kept, such as two colours. The first
 * table covers single shapes, the second words together with the card or box that holds them, and
 * the last test a layout in which boxes, words and an arrow depend on each other.
 */
import { expect, it } from 'vitest';
import { changeSameShape, joinDrawings } from './joinDrawings';

const box = { id: 'box', x: 0, width: 9, color: 'red', version: 1, boundElements: [] };
const label = { id: 'label', text: 'one\ntwo', width: 30, height: 40, version: 1 };
/**
 * The `appState` is the same in every state, so differences come from the elements alone.
 */
const draw = (...elements: object[]) => JSON.stringify({ elements, appState: { scrollX: 0 } });

// Each row gives the earlier shape, the later one, the joined one and whether they collide. A
// joined version is one above the higher of the two: 2 and 4 give 5, 1 and 1 give 2. In the second
// row the later side wins place and size together, so `x` stays 0 although the earlier side moved
// the box.
it.each([
  [
    'where and how',
    { ...box, x: 5, width: 4, version: 2 },
    { ...box, color: 'blue', version: 4 },
    { ...box, x: 5, width: 4, color: 'blue', version: 5 },
    false,
  ],
  [
    'the place on one side and the size on the other',
    { ...box, x: 5 },
    { ...box, width: 4 },
    { ...box, width: 4, version: 2 },
    false,
  ],
  [
    'how it looks',
    { ...box, color: 'blue' },
    { ...box, color: 'green' },
    { ...box, color: 'green', version: 2 },
    true,
  ],
  [
    'what is bound to it',
    { ...box, boundElements: [{ id: '1' }] },
    { ...box, boundElements: [{ id: '2' }] },
    { ...box, boundElements: [{ id: '1' }, { id: '2' }], version: 2 },
    false,
  ],
  [
    'its words, for which it grows',
    { ...label, text: 'ONE\ntwo', width: 50 },
    { ...label, text: 'one\ntwo\nthree', height: 60 },
    { ...label, text: 'ONE\ntwo\nthree', width: 50, height: 60, version: 2 },
    false,
  ],
])('joins two changes of a shape: %s', (_, earlier, later, both, isCollision) => {
  // The base has both shapes but each side only one, so the other counts as deleted on both sides
  // and must not come back: the result has exactly one element.
  const states = { base: draw(box, label), earlier: draw(earlier), later: draw(later) };
  const { elements } = JSON.parse(joinDrawings(states));
  expect(elements).toEqual([both]);
  expect(changeSameShape(states)).toBe(isCollision);
});

/**
 * Words on a card of this kind follow a note. Two changes of them are not joined: '会 甲' and the
 * later '会 乙' give '会 乙', without a collision.
 */
const card = { id: 'card', x: 0, y: 0, width: 320, height: 230, customData: { kind: 'note-reference' } };
const LEFT = { y: 5, height: 10, textAlign: 'left', verticalAlign: 'top' };
const onCard = (text: string) => ({ id: 'label', containerId: 'card', text, originalText: text });
const holder = { ...box, boundElements: [{ id: 'label' }] };
/**
 * Keeps the broken lines in `text` and the unbroken words in `originalText`: '开始谈\n价格' has '开始谈价格'
 * as its original. Sides that differ only in their breaks have therefore not changed the words.
 */
const inBox = (text: string) => ({
  ...onCard(text.replace(/\n/g, '')),
  containerId: 'box',
  text,
  fontSize: 5,
});

// Columns are base, earlier, later, joined and collision. Where letters double from 20 to 40 and a
// third is added, the width 60 becomes 120 and the height 40 becomes 80. In the last row a width
// of 15 at size 5 holds three letters, so the seven joined ones need three lines and a height of
// 15. A deleted box stays deleted if the other side only took an arrow from it, but a new colour
// keeps it, along with its words.
it.each<[string, readonly object[], readonly object[], readonly object[], readonly object[], boolean]>([
  [
    'words that follow a note',
    [card, onCard('会')],
    [card, onCard('会 甲')],
    [card, onCard('会 乙')],
    [card, onCard('会 乙')],
    false,
  ],
  [
    'words that follow a note, on a card that is deleted',
    [card, onCard('会')],
    [],
    [card, onCard('会 乙')],
    [],
    false,
  ],
  [
    'a card that is moved and its words, which begin at its left edge',
    [card, { ...onCard('会'), ...LEFT, x: 5, width: 10 }],
    [card, { ...onCard('会议'), ...LEFT, x: 5, width: 20 }],
    [
      { ...card, x: 100 },
      { ...onCard('会'), ...LEFT, x: 105, width: 10 },
    ],
    [
      { ...card, x: 100 },
      { ...onCard('会议'), ...LEFT, x: 105, width: 20 },
    ],
    false,
  ],
  [
    'the colour of a card',
    [card],
    [{ ...card, color: 'red' }],
    [{ ...card, color: 'blue' }],
    [{ ...card, color: 'blue' }],
    true,
  ],
  [
    'the line breaks that two widths of a box need',
    [box, inBox('开始谈价格')],
    [box, inBox('开始\n谈价格')],
    [box, inBox('开始谈\n价格')],
    [box, inBox('开始谈\n价格')],
    false,
  ],
  [
    'the words of a box and its width',
    [box, inBox('开始谈价格')],
    [box, inBox('再开始谈价格')],
    [box, inBox('开始谈\n价格')],
    [box, inBox('再开始谈价格')],
    false,
  ],
  [
    'the size of letters and further words',
    [{ ...label, text: '价格', fontSize: 20, width: 40 }],
    [{ ...label, text: '价格', fontSize: 40, width: 80 }],
    [{ ...label, text: '价格表', fontSize: 20, width: 60 }],
    [{ ...label, text: '价格表', fontSize: 40, width: 120, height: 80 }],
    false,
  ],
  [
    'the place of a text and further words',
    [{ ...label, text: '价格', x: 0, frameId: null }],
    [{ ...label, text: '价格', x: 90, frameId: 'f' }],
    [{ ...label, text: '价格表', x: 0, frameId: null, width: 60 }],
    [{ ...label, text: '价格表', x: 90, frameId: 'f', width: 60 }],
    false,
  ],
  [
    'a deleted box and the arrow that was taken from it',
    [{ ...box, boundElements: [{ id: 'arrow' }] }, inBox('价格')],
    [],
    [box, inBox('价格')],
    [],
    false,
  ],
  [
    'emptied words and their moved box',
    [box, { ...inBox('价格'), x: 1 }],
    [box],
    [
      { ...box, x: 50 },
      { ...inBox('价格'), x: 51 },
    ],
    [{ ...box, x: 50 }],
    false,
  ],
  [
    'a deleted box and its new colour, with which its words stay',
    [holder, inBox('价格')],
    [],
    [{ ...holder, color: 'blue' }, inBox('价格')],
    [{ ...holder, color: 'blue' }, inBox('价格')],
    false,
  ],
  [
    'both ends of broken words',
    [box, { ...inBox('开始谈\n价格'), width: 15, height: 10 }],
    [box, { ...inBox('再开始\n谈价格'), width: 15, height: 10 }],
    [box, { ...inBox('开始谈\n价格！'), width: 15, height: 10 }],
    [box, { ...inBox('再开始\n谈价格\n！'), width: 15, height: 15 }],
    false,
  ],
])('joins %s', (_, base, earlier, later, both, isCollision) => {
  const states = { base: draw(...base), earlier: draw(...earlier), later: draw(...later) };
  const { elements } = JSON.parse(joinDrawings(states));
  expect(elements).toHaveLength(both.length);
  // Versions are left out of the expected shapes, as these rows are about content. Other
  // properties that a row does not name are let through.
  expect(elements).toMatchObject(both.map(({ version, ...shape }: { version?: number }) => shape));
  expect(changeSameShape(states)).toBe(isCollision);
});

it('keeps words in their box and arrows at their boxes when each side has changed one of them', () => {
  const place = (x: number, y: number, width = 100, height = 50) => ({ x, y, width, height });
  const [a, b] = [
    { id: 'a', ...place(0, 0) },
    { id: 'b', ...place(300, 0) },
  ];
  // Centred in the box `a` of 100 by 50: (100 - 40) / 2 = 30 and (50 - 20) / 2 = 15.
  const words = { id: 'w', containerId: 'a', text: '开始', originalText: '开始', ...place(30, 15, 40, 20) };
  // Runs from the right edge of `a` at x 100 to the left edge of `b` at x 300. The points are
  // relative to the place of the arrow itself.
  const arrow = {
    id: 'r',
    ...place(100, 25, 200, 0),
    points: [
      [0, 0],
      [200, 0],
    ],
    startBinding: { elementId: 'a' },
    endBinding: { elementId: 'b' },
  };
  // Wider words move left to stay centred: (100 - 80) / 2 = 10.
  const longer = { ...words, text: '开始谈价格', originalText: '开始谈价格', ...place(10, 15, 80, 20) };
  // `a` goes down by 200, taking its words and the start of the arrow along. The end stays at `b`,
  // so its relative y becomes -200.
  const movedA = [
    { ...a, x: 0, y: 200 },
    b,
    { ...words, y: 215 },
    {
      ...arrow,
      y: 225,
      height: 200,
      points: [
        [0, 0],
        [200, -200],
      ],
    },
  ];
  const movedB = [
    a,
    { ...b, x: 400 },
    longer,
    {
      ...arrow,
      width: 300,
      points: [
        [0, 0],
        [300, 0],
      ],
    },
  ];
  // Neither side has this arrow: it starts at the moved `a` (100, 225) and ends at the moved `b`
  // (400, 25), hence the point [300, -200]. The words take x and width from the longer text and y
  // from the moved box.
  const expected = [
    { id: 'a', y: 200 },
    { id: 'b', x: 400 },
    { id: 'w', text: '开始谈价格', ...place(10, 215, 80, 20) },
    {
      id: 'r',
      x: 100,
      y: 225,
      width: 300,
      height: 200,
      points: [
        [0, 0],
        [300, -200],
      ],
    },
  ];
  const base = draw(a, b, words, arrow);
  // The two changes do not contradict each other, so the result must be the same whichever side is
  // the later one.
  for (const [earlier, later] of [
    [movedA, movedB],
    [movedB, movedA],
  ] as const) {
    const joined = JSON.parse(joinDrawings({ base, earlier: draw(...earlier), later: draw(...later) }));
    expect(joined.elements).toMatchObject(expected);
  }
});
