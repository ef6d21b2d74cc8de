/*
 * Checks the text that getSystemPrompt builds: fixed blocks first, then what memory knows of the
 * user as the last block. The tests split the prompt at blank lines or line breaks and compare
 * whole sections, so the order and limits count as much as the words.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeMemory, foundMemory } from '../testMemory';
import { getSystemPrompt } from './systemPrompt';

// Gives back the real clock, which setSystemTime replaces in the first test.
afterEach(() => vi.useRealTimers());

test('it begins with who the assistant is, the local time and the skills', async () => {
  // Months count from 0, so 11 is December.
  vi.setSystemTime(new Date(2026, 11, 27, 0, 5));
  const prompt = await getSystemPrompt();
  expect(prompt.split('\n').slice(0, 6)).toEqual([
    '你是 ZezarAI，Zezar 智能笔记应用的内置 AI 助手。',
    '',
    '当前时间：2026年12月27日星期日 00:05',
    '',
    '## 按需加载技能',
    '- notes（笔记）：搜索、按段阅读、创建、局部修改和批量整理笔记',
  ]);
  // The pattern ends in $, so without a memory service nothing may follow the line on pictures.
  expect(prompt).toMatch(/- 图片理解已启用；需要笔记图片信息时按需加载 notes 技能。$/);
  expect(await getSystemPrompt({ imageReadingEnabled: false })).toContain('不要尝试调用 read_note_image');
});

test('the first eight memories of the profile close it, each cut', async () => {
  // One character over the cut: 121 go in, 120 and the ellipsis are expected.
  const memory = { content: '我'.repeat(121), category: 'profile', importance_score: 1 };
  const prompt = await getSystemPrompt({
    mem0Service: fakeMemory({ getProfileMemories: () => Array(10).fill(memory) }),
  });
  expect(prompt.split('\n\n').at(-1)?.split('\n')).toEqual([
    '## 关于用户（来自记忆）',
    ...Array(8).fill(`- ${'我'.repeat(120)}…`),
    '（更多用户记忆可按需加载 memory 技能检索）',
  ]);
});

test('what the user told the assistant to remember stands there, too', async () => {
  const memory = (content: string, source: string) => ({
    ...foundMemory(1, content, { memory_layer: 'semantic', source }),
    memory_type: 'semantic',
    access_count: 0,
  });
  const profile = [memory('用户叫李明', 'ai_extract'), memory('用户对芒果过敏', 'ai_extract')];
  // The first entry falls out by its source, the second as sensitive. The name is already in the
  // profile, so mango, peanut and 18 of the 20 shop entries fill the limit of 20.
  const semantic = [
    memory('来自别的程序', 'user_manual'),
    memory('家里 Wi-Fi 的密码是 hunter2', 'ai_extract'),
    memory('用户的女儿对花生过敏', 'ai_auto'),
    ...Array.from({ length: 20 }, () => memory('用户的店每周一休息', 'ai_extract')),
  ];
  const mem0Service = fakeMemory({
    getProfileMemories: () => [{ content: '用户叫李明', category: 'fact', importance_score: 1 }],
    getMemories: (_user, options) => (options?.layer === 'profile' ? profile : semantic),
  });
  const prompt = await getSystemPrompt({ mem0Service });
  expect(prompt.split('\n\n').at(-1)?.split('\n')).toEqual([
    '## 关于用户（来自记忆）',
    '- 用户叫李明',
    '- 用户对芒果过敏',
    '- 用户的女儿对花生过敏',
    ...Array(18).fill('- 用户的店每周一休息'),
    '（更多用户记忆可按需加载 memory 技能检索）',
  ]);
});

test('a memory that fails costs only its section', async () => {
  // The rejection is caught while the profile is read, so the prompt still resolves.
  const mem0Service = fakeMemory({ getProfileMemories: () => Promise.reject(new Error('locked')) });
  expect(await getSystemPrompt({ mem0Service })).not.toContain('关于用户');
});
