/*
 * Checks the memory channels against mocked services: what they answer, what they pass on to the
 * engine, and what they log. The handlers are registered with one `services` object whose fields
 * are replaced before each test, so they must read it at request time. The engine succeeds by
 * default, and single tests make one call fail. Later tests cover a missing engine and the moments
 * at which indexing may start.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import { fakeMemory } from '../../services/aichat/testMemory';
import type { HistoricalDataMigrationService } from '../../services/memory/HistoricalDataMigrationService';
import type { Mem0Service } from '../../services/memory/Mem0Service';
import type { ServiceTable } from '../../services/serviceTable';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerMem0Handlers } from './mem0Handlers';

/**
 * Shared with the registered handlers, so tests change its fields and never the object itself.
 */
const services: ServiceTable = {};
const { ask } = useTestPages(() => registerMem0Handlers(services));

const USER = 'current_user';

const STATUS = {
  state: 'ready',
  error: null,
  activeModel: 'small',
  models: [],
  reindex: null,
  download: null,
  autoMemory: true,
  lastIndexedAt: null,
} as const;
const STATS = {
  total: 1,
  active: 1,
  superseded: 0,
  activity: [],
  by_layer: {},
  by_category: {},
  metrics: { searches: 0, hits: 0, writes: 0, blocked: 0, deduped: 0, hit_rate: 'N/A' },
};

/** An engine that holds the memory 1. */
function createEngine() {
  // Only `updateMemory` and `deleteMemory` look at the ID: 1 succeeds and another one, such as 9,
  // is reported as not found without an error. The remaining mocks give fixed answers, except that
  // `revertChanges` counts what it receives.
  return {
    addMemory: vi.fn(async () => ({ success: true, id: 2, embedding_dim: 384 }) as const),
    searchMemories: vi.fn(async () => []),
    getMemories: vi.fn(async () => []),
    updateMemory: vi.fn(async (id: number) =>
      id === 1
        ? ({ success: true, id, updated: true } as const)
        : ({ success: false, updated: false } as const),
    ),
    deleteMemory: vi.fn(async (id: number) => id === 1),
    clearUserMemories: vi.fn(async () => 1),
    getStats: vi.fn(async () => STATS),
    revertChanges: vi.fn(async (changes: readonly unknown[]) => ({ reverted: changes.length })),
    cleanupMemories: vi.fn(async () => ({ removed: 3, merged: 0 })),
    isAvailable: vi.fn(() => true),
    getStatus: vi.fn(async () => STATUS),
    initialize: vi.fn<Mem0Service['initialize']>(async () => ({ success: true })),
    downloadModel: vi.fn<Mem0Service['downloadModel']>(async () => ({ success: true })),
    cancelDownload: vi.fn(),
    setActiveModel: vi.fn<Mem0Service['setActiveModel']>(async () => ({ success: true })),
    setSetting: vi.fn(),
  };
}

/**
 * `mem0:migrate-historical` must hand this over unchanged, including the fields that a failure
 * answer lacks.
 */
const INDEXED = { success: true, memoryCount: 4, updatedCount: 1, skippedCount: 0, errors: [] };

/**
 * A timer stands for indexing that already runs. Left out, it is undefined, and a finished model
 * download is expected to start the indexing.
 */
function createIndexer(autoMigrateTimer?: NodeJS.Timeout) {
  const startAutoMigration = vi.fn<HistoricalDataMigrationService['startAutoMigration']>();
  return { autoMigrateTimer, migrateAll: vi.fn(async () => INDEXED), startAutoMigration };
}

let engine: ReturnType<typeof createEngine>;
let indexer: ReturnType<typeof createIndexer>;
// New mocks for each test, so that call counts start at zero and an answer set for one call can't
// leak into the next test.
beforeEach(() => {
  engine = createEngine();
  indexer = createIndexer();
  services.mem0Service = fakeMemory(engine);
  services.migrationService = createStandIn(indexer);
});

// Each row holds the channel, its arguments and the whole answer. The rows with ID 9 show that an
// unknown memory is an unsuccessful answer without an `error`. Blank content and an unsupported
// setting are refused with a message, and a revert without `changes` counts as an empty list,
// which gives `reverted: 0`.
it.each<[RequestChannel, unknown[], unknown]>([
  ['mem0:add', [{ userId: USER, content: '茶' }], { success: true, id: 2, embedding_dim: 384 }],
  ['mem0:search', [{ userId: USER, query: '茶' }], { success: true, results: [] }],
  ['mem0:get', [{ userId: USER }], { success: true, memories: [] }],
  ['mem0:delete', [{ memoryId: 1 }], { success: true }],
  ['mem0:delete', [{ memoryId: 9 }], { success: false }],
  ['mem0:clear', [{ userId: USER }], { success: true, count: 1 }],
  ['mem0:stats', [{ userId: USER }], { success: true, stats: STATS }],
  ['mem0:is-available', [], { available: true }],
  ['mem0:update', [{ memoryId: 1, content: '茶' }], { success: true, id: 1, updated: true }],
  ['mem0:update', [{ memoryId: 9, content: '茶' }], { success: false, updated: false }],
  ['mem0:update', [{ memoryId: 1, content: '   ' }], failure('记忆内容不能为空')],
  ['mem0:status', [], STATUS],
  ['mem0:retry-init', [], { success: true }],
  ['mem0:download-model', [{ modelId: 'large' }], { success: true }],
  ['mem0:cancel-download', [], { success: true }],
  ['mem0:set-model', [{ modelId: 'large' }], { success: true }],
  ['mem0:set-setting', [{ key: 'auto_memory', value: false }], { success: true }],
  ['mem0:set-setting', [{ key: 'embedding_model', value: 'x' }], failure('不支持的设置项')],
  ['mem0:revert-changes', [{ changes: [{ op: 'add', id: 1 }] }], { success: true, reverted: 1 }],
  ['mem0:revert-changes', [{}], { success: true, reverted: 0 }],
  ['mem0:cleanup', [], { success: true, removed: 3, merged: 0 }],
  ['mem0:migrate-historical', [], INDEXED],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

// The table above checks answers alone; this checks that user, text and options reach the engine
// in the right places.
it('passes on what pages say', async () => {
  await ask('mem0:add', { userId: USER, content: '茶', options: { category: 'drink' } });
  await ask('mem0:search', { userId: USER, query: '茶', options: { limit: 3 } });
  await ask('mem0:get', { userId: USER, options: { offset: 5 } });
  // The space and the line break around the text must be gone when it reaches the engine.
  await ask('mem0:update', { memoryId: 1, content: ' 绿茶\n' });
  await ask('mem0:set-setting', { key: 'auto_memory', value: false });
  expect(engine.addMemory).toHaveBeenCalledWith(USER, '茶', { category: 'drink' });
  expect(engine.searchMemories).toHaveBeenCalledWith(USER, '茶', { limit: 3 });
  expect(engine.getMemories).toHaveBeenCalledWith(USER, { offset: 5 });
  expect(engine.updateMemory).toHaveBeenCalledWith(1, '绿茶');
  expect(engine.setSetting).toHaveBeenCalledWith('auto_memory', false);
});

describe('while the engine is missing', () => {
  const MISSING = '服务尚未初始化，请稍后重试';
  // Runs after the outer `beforeEach`, which has just filled in both services, and so takes them
  // away again.
  beforeEach(() => {
    services.mem0Service = undefined;
    services.migrationService = undefined;
  });

  // The third column is the log's first argument. Rows without it belong to handlers that answer
  // the failure silently, and for these the test demands that nothing is logged. Lists still get
  // an empty `results` or `memories`, and the migration gets counts of 0.
  it.each<[RequestChannel, unknown, string?]>([
    ['mem0:add', failure(MISSING), '添加记忆失败:'],
    ['mem0:search', { ...failure(MISSING), results: [] }, '搜索记忆失败:'],
    ['mem0:get', { ...failure(MISSING), memories: [] }, '获取记忆列表失败:'],
    ['mem0:delete', failure(MISSING), '删除记忆失败:'],
    ['mem0:clear', failure(MISSING), '清除记忆失败:'],
    ['mem0:stats', failure(MISSING), '获取统计信息失败:'],
    ['mem0:is-available', { available: false }],
    ['mem0:update', failure(MISSING), '更新记忆失败:'],
    ['mem0:set-model', failure(MISSING)],
    ['mem0:set-setting', failure(MISSING)],
    ['mem0:revert-changes', failure(MISSING), '[Mem0] 撤销记忆变更失败:'],
    ['mem0:cleanup', failure('Mem0 未初始化')],
    [
      'mem0:migrate-historical',
      { ...failure(MISSING), memoryCount: 0, skippedCount: 0 },
      '[Mem0] 迁移历史数据失败:',
    ],
  ])('%s answers', async (channel, answer, log) => {
    // One payload serves all rows. It needs text in `content` and a supported `key`, or updating
    // and setting would be refused by their own checks before they look for the engine.
    expect(await ask(channel, { content: '茶', key: 'auto_memory' })).toEqual(answer);
    if (log) expect(console.error).toHaveBeenCalledWith(log, expect.any(Error));
    else expect(console.error).not.toHaveBeenCalled();
  });

  // Unlike the handlers above, this one logs the message as a string and not the `Error` object.
  it('logs a failed download as a sentence', async () => {
    expect(await ask('mem0:download-model', {})).toEqual(failure(MISSING));
    expect(console.error).toHaveBeenCalledWith('[Mem0] 下载模型失败:', MISSING);
  });

  // These handlers catch nothing, so the page's request itself is rejected instead of getting a
  // failure answer.
  it.each<[RequestChannel]>([['mem0:status'], ['mem0:retry-init'], ['mem0:cancel-download']])(
    '%s fails the request',
    async (channel) => {
      await expect(ask(channel)).rejects.toThrow(MISSING);
    },
  );
});

it('answers and logs a clean-up that fails', async () => {
  // Affects one call; the mock then returns to its usual answer.
  engine.cleanupMemories.mockRejectedValueOnce(new Error('out of memory'));
  expect(await ask('mem0:cleanup')).toEqual(failure('out of memory'));
  // The odd spacing comes from the handler's label, which ends in a space before the suffix for
  // failures is added.
  expect(console.error).toHaveBeenCalledWith('[Mem0] cleanup 失败:', expect.any(Error));
});

it('indexes notes and todos once the engine runs', async () => {
  // The first attempt fails and must not start indexing. The second gets the default success, so
  // exactly one start is expected in total.
  engine.initialize.mockResolvedValueOnce({ success: false, error: 'Initialization in progress' });
  expect(await ask('mem0:retry-init')).toEqual(failure('Initialization in progress'));
  expect(indexer.startAutoMigration).not.toHaveBeenCalled();
  await ask('mem0:retry-init');
  expect(indexer.startAutoMigration).toHaveBeenCalledExactlyOnceWith(USER);
});

describe('a downloaded model', () => {
  it('is used at once, and indexing starts unless it runs', async () => {
    // Nothing has been indexed and the indexer has no timer, so one request leads from the
    // download through activation to the start of indexing.
    await ask('mem0:download-model', { modelId: 'large' });
    expect(engine.setActiveModel).toHaveBeenCalledWith('large');
    expect(indexer.startAutoMigration).toHaveBeenCalledExactlyOnceWith(USER);

    // Any timer handle will do, since the handler checks merely whether there is one. The new
    // indexer also has its own mock, so the start counted above doesn't disturb the check below.
    indexer = createIndexer(setTimeout(() => {}));
    services.migrationService = createStandIn(indexer);
    await ask('mem0:download-model', { modelId: 'large' });
    expect(indexer.startAutoMigration).not.toHaveBeenCalled();
  });

  it('is not used when the download was cancelled', async () => {
    // A cancelled download has no `error`. The answer must reach the page as it is, with its
    // `cancelled` mark, so that it can be told from a failure.
    engine.downloadModel.mockResolvedValueOnce({ success: false, cancelled: true });
    expect(await ask('mem0:download-model', { modelId: 'large' })).toEqual({
      success: false,
      cancelled: true,
    });
    expect(engine.setActiveModel).not.toHaveBeenCalled();
  });

  it('that cannot be used is no success', async () => {
    // The download succeeds here and only the activation fails; its error has to become the answer
    // of the whole request.
    engine.setActiveModel.mockResolvedValueOnce({ success: false, error: '未知模型' });
    expect(await ask('mem0:download-model', { modelId: 'large' })).toEqual(failure('未知模型'));
  });
});
