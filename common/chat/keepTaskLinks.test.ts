import { expect, test } from 'vitest';
import { keepTaskLinks } from './keepTaskLinks';

const BEFORE = '# 周末\n\n- [ ] [买菜 \\[大\\]](app://todo/a)\n- [x] [洗车](app://todo/b)';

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
