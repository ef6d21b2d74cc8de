/** What the user does right before typing. */
export interface Key {
  /** Where the words belong. Without it the key leaves the keyboard where it is, or takes it somewhere by the user's wish. */
  readonly opens?: RegExp;
  /** Its name, for a button in place of a key. */
  readonly button?: string;
  /** For several keys, as arguments of `xdotool`. */
  readonly keys?: readonly (string | number)[];
  /** The states in which there is such a thing. */
  readonly from?: RegExp;
  /** The user leaves the text with it, so what comes next may be for nobody. */
  readonly leaves?: boolean;
  /** It is there to change the text. */
  readonly changes?: boolean;
  /** What it selects on its way, as in every program. */
  readonly selects?: RegExp;
}

const NEW_NOTE = /^new note/;
const TODO = /请输入待办事项/;
const ASSISTANT = /^问 AI|own window . 问 AI/;
const NAVIGATOR = /笔记导航/;

const type = (text: string) => ['type', '--args', 1, '--delay', 40, text];
const TEXT = /^(rich text|own window)$/;

export const KEYS: Readonly<Record<string, Key>> = {
  'ctrl+n': { opens: NEW_NOTE },
  'ctrl+shift+n': { opens: NEW_NOTE },
  'ctrl+t': { opens: TODO },
  'ctrl+k': { opens: ASSISTANT },
  'ctrl+j': { opens: NAVIGATOR },
  'ctrl+shift+p': { opens: /命令面板/ },
  'click 新建': { opens: /^new note|请输入待办事项/, button: '新建' },
  'click 随手记': { opens: NEW_NOTE, button: '随手记' },
  'click 打开 AI 小窗': { opens: ASSISTANT, button: '打开 AI 小窗' },
  'click 打开笔记导航/书签': { opens: NAVIGATOR, button: '打开笔记导航/书签' },
  'palette: new note': {
    opens: NEW_NOTE,
    keys: ['key', 'ctrl+shift+p', ...type('markdown'), 'key', 'Return'],
  },
  '/ todo': { opens: /引用待办/, keys: [...type(' /todo'), 'key', 'Down', 'Return'], from: TEXT },
  '/ list': {
    leaves: true, // Its dialog has nothing to type in.
    keys: [...type(' /todo'), 'key', 'Down', 'Down', 'Return'],
    from: TEXT,
  },
  ...Object.fromEntries(['ctrl+q', 'Return', 'Escape'].map((name) => [name, { leaves: true }])),
  Tab: { leaves: true, selects: /^title/ },
  ...Object.fromEntries(['ctrl+a', 'ctrl+z'].map((name) => [name, { changes: true }])),
  ...Object.fromEntries(
    [
      'ctrl+shift+z',
      'ctrl+c',
      'ctrl+x',
      'ctrl+v',
      'ctrl+s',
      'ctrl+b',
      'ctrl+i',
      'ctrl+u',
      'ctrl+0',
      'ctrl+1',
    ].map((name) => [name, {}]),
  ),
};

/** These run with the other tests. */
export const STRONGEST: readonly string[] = [
  'ctrl+k from beside the assistant, quick',
  'ctrl+t from formula, quick',
  'ctrl+k from mermaid, quick',
  'ctrl+n from widget, quick',
  'click 随手记 from rich text, slow',
  'palette: new note from rich text, slow',
  'ctrl+n from own window, slow',
];
