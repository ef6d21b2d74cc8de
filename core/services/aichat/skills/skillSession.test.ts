/*
 * Checks how skills open tools during a turn, and that the skill table, the skill texts, the tool
 * names and the handlers agree. The first tests drive a session through `read`, `preload` and
 * `getTools`; the later ones fail when a tool or skill is added in one place but not in the
 * others.
 */
import { expect, test } from 'vitest';
import { TOOL_NAMES, WRITE_TOOL_NAMES } from '../../../../common/chat/toolNames';
import { HANDLERS } from '../tools/dispatcher';
import { createSkillSession, type SkillSession } from './skillSession';
import { SKILLS } from './skillTable';
import { readPrimitivesManual, readSkillDocs } from './skillTexts';

/**
 * Calling this is not neutral: `getTools` also renews the set of tools that may run.
 */
const offered = (session: SkillSession) => session.getTools().map((tool) => tool.function.name);

test('a tool runs only from the request on that offers it', () => {
  const session = createSkillSession();
  expect(offered(session)).toEqual(['read_skill']);
  expect(session.read('notes')).toMatchObject({ success: true, skill: 'notes', title: '笔记' });
  // Reading loads the skill, but its tools can run only after the next `getTools`.
  expect(session.canExecute('search_notes')).toBe(false);
  session.getTools();
  expect(session.canExecute('search_notes')).toBe(true);
  expect(createSkillSession().canExecute('search_notes')).toBe(false);
});

test('tools are offered in one order, however their skills were loaded', () => {
  const session = createSkillSession({ disabledTools: ['create_todos'] });
  // The web skill is off by default and the last two are no skill ids, so these three are passed
  // over without an error.
  for (const id of ['planning', 'web', 'toString', undefined]) session.preload(id);
  session.read('settings');
  // Settings come before planning although they were loaded later, since the order is that of
  // `TOOLS`.
  expect(offered(session)).toEqual([
    'read_skill',
    'get_settings',
    'update_settings',
    'search_todos',
    'get_today_todos',
    'create_todo',
  ]);
});

// 'constructor' exists on every plain object, so it shows that only the table's own keys count.
test.each([
  ['web', {}, '此技能当前未启用，请告知用户需要先配置对应功能'],
  ['memory', { memoryEnabled: false }, '此技能当前未启用，请告知用户需要先配置对应功能'],
  ['constructor', {}, '未知技能，请从能力目录选择'],
  ['../skills/notes', {}, '未知技能，请从能力目录选择'],
  [undefined, {}, '未知技能，请从能力目录选择'],
])('%s opens nothing with %j', (id, options, error) => {
  const session = createSkillSession(options);
  expect(session.read(id)).toEqual({ success: false, error });
  expect(offered(session)).toEqual(['read_skill']);
});

test.each(Object.keys(SKILLS))('%s has its text, and that names only tools that exist', (id) => {
  // Web search has to be switched on here, or the web skill would refuse and give no text.
  const answer = createSkillSession({ webSearchEnabled: true }).read(id);
  const text = answer.success ? answer.instructions : '';
  expect(text.split('\n')[0]).toBe(`# ${id}`);
  const named = text.match(/(?<=`)(?:create|update|read|get|list|search|edit|add)_[a-z_]+(?=`)/g) ?? [];
  expect(TOOL_NAMES).toEqual(expect.arrayContaining(named));
});

test('the canvas skill ends with the manual', () => {
  expect(readSkillDocs('canvas').endsWith(`\n\n${readPrimitivesManual()}`)).toBe(true);
});

test('every tool belongs to one skill, and somebody carries it out', () => {
  // Sorted lists reveal a tool without a skill as well as one that stands in two.
  expect(
    Object.values(SKILLS)
      .flatMap(({ tools }): readonly string[] => tools)
      .sort(),
  ).toEqual([...TOOL_NAMES].sort());
  const unhandled = [...new Set([...TOOL_NAMES, ...WRITE_TOOL_NAMES])].filter((name) => !HANDLERS.has(name));
  // These three are expected to have no handler in this map; any further name without one fails
  // the test.
  expect(unhandled).toEqual(['create_whiteboard', 'update_whiteboard', 'write_document']);
});
