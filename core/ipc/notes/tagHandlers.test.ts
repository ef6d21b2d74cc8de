/*
 * Asks the tag channels from the page's side against a real test database, with the same note and
 * three tags written before each test. The table checks single answers, including sort order,
 * limits and refused names. The tests after it cover the default limits and the deletion of
 * several tags, and read the table back to see what was really deleted.
 */
import { beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import { TagDAO } from '../../dao/TagDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import type { ServiceTable } from '../../services/serviceTable';
import { TagService } from '../../services/tags/TagService';
import { useTestPages } from '../testPages';
import { registerTagHandlers } from './tagHandlers';

const manager = useTestDatabase();
const services: ServiceTable = {};
const { ask } = useTestPages(() => registerTagHandlers(services));

beforeEach(() => {
  services.tagService = new TagService(new TagDAO(manager));
  // The counts are set by hand and do not follow from the notes: one note carries "work", yet its
  // count is 3. That leaves something to recalculate, while "idle" with 0 is the one tag to clean
  // up.
  manager.getDatabase().exec(`
    DELETE FROM notes;
    DELETE FROM tags;
    INSERT INTO notes (sync_id, tags) VALUES ('a', 'work');
    INSERT INTO tags (name, usage_count) VALUES ('work', 3), ('homework', 5), ('idle', 0);
  `);
});

/**
 * Looks at names only, but in order.
 */
const tags = (...names: string[]) => success(names.map((name) => expect.objectContaining({ name })));
/**
 * Reads the table past the channels, so a wrong answer cannot hide what was deleted.
 */
const stored = () => new TagDAO(manager).findAll().map(({ name }) => name);

// "work" is also part of "homework", which has the higher count and so comes first; with a limit
// of 1 it is the only one left. The name of 51 characters is one over the limit.
it.each<[RequestChannel, unknown[], unknown]>([
  ['tag:get-all', [], tags('homework', 'work', 'idle')],
  ['tag:get-all', [{ orderBy: 'name', order: 'ASC', limit: 2 }], tags('homework', 'idle')],
  ['tag:search', ['work'], tags('homework', 'work')],
  ['tag:search', ['work', 1], tags('homework')],
  ['tag:get-suggestions', ['id'], success(['idle'])],
  ['tag:get-suggestions', [' ', 2], success(['homework', 'work'])],
  [
    'tag:get-stats',
    [],
    success({
      total: 3,
      used: 2,
      topUsed: [
        { name: 'homework', usage_count: 5 },
        { name: 'work', usage_count: 3 },
      ],
    }),
  ],
  ['tag:delete', ['work'], success({ deleted: true })],
  ['tag:delete', ['none'], { success: false, data: { deleted: false } }],
  ['tag:delete', [' '], failure('标签名称不能为空')],
  ['tag:delete', ['x'.repeat(51)], failure('标签名称不能超过50个字符')],
  ['tag:delete', ['a,b'], failure('标签名称不能包含逗号')],
  ['tag:cleanup', [], success({ deletedCount: 1 })],
  ['tag:recalculate-usage', [], success({ updatedCount: 1 })],
  // The two differ in the tags that nothing carries.
  ['tag:get-popular', [], tags('homework', 'work', 'idle')],
  ['tags:getPopular', [], tags('homework', 'work')],
  ['tag:get-popular', [1], tags('homework')],
  ['tags:getPopular', [1], tags('homework')],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('lists a hundred popular tags with the unused ones, and ten without', async () => {
  const db = manager.getDatabase();
  const add = db.prepare('INSERT INTO tags (name, usage_count) VALUES (?, 1)');
  // With the three tags from the setup this makes 123, of which 122 are in use, enough to exceed
  // both default limits.
  for (let number = 0; number < 120; number++) add.run(`tag ${number}`);
  expect(await ask('tag:get-popular')).toHaveProperty('data.length', 100);
  expect(await ask('tags:getPopular')).toHaveProperty('data.length', 10);
});

it('deletes several tags one by one', async () => {
  // The refused and the unknown name stand in the middle, so the last deletion shows that neither
  // stops the rest.
  expect(await ask('tag:batch-delete', ['idle', '', 'none', 'work'])).toEqual(
    success([
      success({ deleted: true }),
      failure('标签名称不能为空'),
      { success: false, data: { deleted: false } },
      success({ deleted: true }),
    ]),
  );
  expect(stored()).toEqual(['homework']);
});

it('deletes nothing when a name comes in place of a list', async () => {
  // "w" is the first letter of "work". Were the text gone through by letters, this tag would be
  // deleted and fewer than four would remain.
  manager.getDatabase().exec("INSERT INTO tags (name) VALUES ('w')");
  await expect(ask('tag:batch-delete', 'work')).rejects.toThrow('标签列表 必须是数组');
  expect(stored()).toHaveLength(4);
});
