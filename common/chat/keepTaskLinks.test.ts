/*
 * Gives `keepTaskLinks` a note and its rewrite, and compares the resulting text and the words of
 * the tasks whose links are lost.
 */
import { expect, test } from 'vitest';
import { keepTaskLinks } from './keepTaskLinks';

const BEFORE = '# 周末\n\n- [ ] [买菜 \\[大\\]](app://todo/a)\n- [x] [洗车](app://todo/b)';

// The bullet and tick of the rewrite win, but the old linked words replace its bold ones. A link
// that turns up outside a task still counts as kept.
test.each([
  [
    'the words alone',
    '- [ ] 买菜 [大]\n- [x] 洗车',
    '- [ ] [买菜 \\[大\\]](app://todo/a)\n- [x] [洗车](app://todo/b)',
    [],
  ],
  [
    'a format and a tick',
    '* [x] **买菜** [大]\n* [ ] 洗车',
    '* [x] [买菜 \\[大\\]](app://todo/a)\n* [ ] [洗车](app://todo/b)',
    [],
  ],
  ['other words', '- [ ] 去超市\n- [x] 洗车', '- [ ] 去超市\n- [x] [洗车](app://todo/b)', ['买菜 [大]']],
  ['its link elsewhere', '先[洗车](app://todo/b)', '先[洗车](app://todo/b)', ['买菜 [大]']],
])('of a task that comes back with %s', (_how, after, content, unlinked) => {
  expect(keepTaskLinks(BEFORE, after)).toEqual({ content, unlinked });
});

/**
 * Sunday's task has no link and must not receive a neighbour's, though the words are equal.
 */
const WEEK = '# 周六\n- [x] [买菜](app://todo/a)\n# 周日\n- [ ] 买菜\n# 周一\n- [ ] [买菜](app://todo/c)';

test.each([
  [
    'all stay',
    '# 周六\n- [x] 买菜\n# 周日\n- [ ] 买菜\n# 周一\n- [ ] 买菜',
    '# 周六\n- [x] [买菜](app://todo/a)\n# 周日\n- [ ] 买菜\n# 周一\n- [ ] [买菜](app://todo/c)',
    0,
  ],
  [
    'the first goes',
    '# 周日\n- [ ] 买菜\n# 周一\n- [ ] 买菜',
    '# 周日\n- [ ] 买菜\n# 周一\n- [ ] [买菜](app://todo/c)',
    1,
  ],
  ['the linked ones go', '# 周日\n- [ ] 买菜', '# 周日\n- [ ] 买菜', 2],
])('of tasks with the same words each keeps its own todo when %s', (_how, after, content, lost) => {
  expect(keepTaskLinks(WEEK, after)).toEqual({ content, unlinked: Array(lost).fill('买菜') });
});
