/*
 * Registers the channels for storing and finding memories, for their upkeep, and for the engine
 * with its models. Services are read from the shared table at each request, so one that is set or
 * replaced later is used without registering again. Handlers inside `attempt` answer and log what
 * is thrown; some others answer it without logging, and a few let the request fail. Automatic
 * migration starts from here after the engine has initialised or a downloaded model has become
 * active.
 */
import { MEMORY_USER_ID } from '../../../common/memoryUser';
import { attempt, attemptDownload } from '../../services/attempt';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { requireService, toFailure } from '../failures';

/** The assistant's long-term memory. */
export function registerMem0Handlers(services: ServiceTable): void {
  registerMemories(services);
  registerUpkeep(services);
  registerEngine(services);
}

/** The answers of failed lists hold an empty one, so that pages can draw it. */
function registerMemories(services: ServiceTable): void {
  const { channels } = getShell();
  // Throws while the engine is missing, so it is called inside `attempt`, never during
  // registration.
  const engine = () => requireService(services.mem0Service);

  channels.handle('mem0:add', (_sender, memory) =>
    attempt('添加记忆', () => engine().addMemory(memory.userId, memory.content, memory.options)),
  );
  channels.handle('mem0:search', async (_sender, search) => {
    const answer = await attempt('搜索记忆', async () => ({
      success: true as const,
      results: await engine().searchMemories(search.userId, search.query, search.options),
    }));
    // `attempt` builds the failure without a list, so the empty one is added here.
    return answer.success ? answer : { ...answer, results: [] };
  });
  channels.handle('mem0:get', async (_sender, list) => {
    const answer = await attempt('获取记忆列表', async () => ({
      success: true as const,
      memories: await engine().getMemories(list.userId, list.options),
    }));
    return answer.success ? answer : { ...answer, memories: [] };
  });
  channels.handle('mem0:update', (_sender, memory) =>
    attempt('更新记忆', async () => {
      // Pages may send no content or something other than a string. Missing content and `'   '`
      // both end up as `''` and are refused below, while `' 绿茶\n'` is stored as `'绿茶'`.
      const content = String(memory.content ?? '').trim();
      if (content === '') return { success: false, error: '记忆内容不能为空' } as const;
      return engine().updateMemory(memory.memoryId, content);
    }),
  );
  // The engine's boolean becomes `success`, so an unknown ID gives `{ success: false }` with no
  // error and no log entry.
  channels.handle('mem0:delete', (_sender, memory) =>
    attempt('删除记忆', async () => ({ success: await engine().deleteMemory(memory.memoryId) })),
  );
  channels.handle('mem0:clear', (_sender, owner) =>
    attempt('清除记忆', async () => ({
      success: true,
      count: await engine().clearUserMemories(owner.userId),
    })),
  );
  channels.handle('mem0:stats', (_sender, owner) =>
    attempt('获取统计信息', async () => ({ success: true, stats: await engine().getStats(owner.userId) })),
  );
}

function registerUpkeep(services: ServiceTable): void {
  const { channels } = getShell();

  channels.handle('mem0:revert-changes', (_sender, undo) =>
    attempt('[Mem0] 撤销记忆变更', async () => {
      // Anything but an array counts as no changes; the engine is still asked, so a missing engine
      // remains a failure.
      const changes = Array.isArray(undo?.changes) ? undo.changes : [];
      const { reverted } = await requireService(services.mem0Service).revertChanges(changes);
      return { success: true, reverted };
    }),
  );
  channels.handle('mem0:cleanup', () =>
    attempt('[Mem0] cleanup ', async () => {
      // Covers both a missing engine and one that isn't available. It is answered rather than
      // thrown, so `attempt` doesn't log it.
      if (!services.mem0Service?.isAvailable()) return { success: false, error: 'Mem0 未初始化' };
      const { removed, merged } = await services.mem0Service.cleanupMemories(MEMORY_USER_ID);
      return { success: true, removed, merged };
    }),
  );
  channels.handle('mem0:migrate-historical', async () => {
    const answer = await attempt('[Mem0] 迁移历史数据', () =>
      requireService(services.migrationService).migrateAll(MEMORY_USER_ID),
    );
    // A result of `migrateAll` has its own counts, even if it reports no success, and is kept. A
    // failure made by `attempt` has none and gets zeros.
    return 'memoryCount' in answer ? answer : { ...answer, memoryCount: 0, skippedCount: 0 };
  });
}

function registerEngine(services: ServiceTable): void {
  const { channels } = getShell();
  const engine = () => requireService(services.mem0Service);

  channels.handle('mem0:is-available', () => {
    try {
      // A missing engine throws here and is simply reported as not available.
      return { available: engine().isAvailable() };
    } catch {
      return { available: false };
    }
  });
  // Nothing catches here: without an engine the page's request is rejected. The same holds for
  // `mem0:retry-init` and `mem0:cancel-download`.
  channels.handle('mem0:status', () => engine().getStatus());
  channels.handle('mem0:retry-init', async () => {
    const answer = await engine().initialize();
    // A failed start must not set off the migration, which would have no running engine.
    if (answer.success) services.migrationService?.startAutoMigration(MEMORY_USER_ID);
    return answer;
  });
  channels.handle('mem0:download-model', (_sender, model) =>
    attemptDownload('[Mem0] 下载模型', async () => {
      // The order matters: the model must be there before it becomes active, and active before
      // indexing starts. Each unsuccessful step ends the request with its own answer, so a
      // cancelled download keeps its `cancelled` mark.
      const download = await engine().downloadModel(model.modelId);
      if (!download.success) return download;
      const change = await engine().setActiveModel(model.modelId);
      if (!change.success) return change;
      // It isn't running when the engine had failed at the program's start.
      const { migrationService } = services;
      // An existing timer means that automatic migration was already started, and it isn't started
      // twice. Without the service, both halves of the line do nothing.
      if (!migrationService?.autoMigrateTimer) migrationService?.startAutoMigration(MEMORY_USER_ID);
      return { success: true };
    }),
  );
  channels.handle('mem0:cancel-download', () => {
    engine().cancelDownload();
    return { success: true };
  });
  channels.handle('mem0:set-model', async (_sender, model) => {
    try {
      // Awaited here so that a rejection is caught below and not passed to the page.
      return await engine().setActiveModel(model.modelId);
    } catch (error) {
      return toFailure(error);
    }
  });
  channels.handle('mem0:set-setting', async (_sender, setting) => {
    try {
      // Lets a single key through. `embedding_model`, for one, is refused, and the engine isn't
      // even looked up.
      if (setting.key !== 'auto_memory') return { success: false, error: '不支持的设置项' };
      await engine().setSetting(setting.key, setting.value);
      return { success: true };
    } catch (error) {
      return toFailure(error);
    }
  });
}
