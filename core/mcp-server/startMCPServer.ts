import type { Writable } from 'node:stream';
import { errorMessage } from '../../common/errorMessage';
import { getInstance as getDatabaseManager } from '../dao/DatabaseManager';
import { getStandardPath } from '../dao/database/databaseFiles';
import { tryTo } from '../dao/database/tryTo';
import { SettingDAO } from '../dao/SettingDAO';
import { AIService } from '../services/aiService/AIService';
import { isRuntimePresent } from '../services/inference/loadRuntime';
import { MCPServer } from '../services/mcp/MCPServer';
import { Mem0Service } from '../services/memory/Mem0Service';
import { NoteService } from '../services/notes/NoteService';
import { TagService } from '../services/tags/TagService';
import { TodoService } from '../services/todos/TodoService';
import { keepPrivate } from '../utils/files/keepPrivate';
import { getUserDataPath } from '../utils/files/userDataPath';
import { followTimeZone } from '../utils/time/followTimeZone';

/** Short: who copies an older database over this one may do so right after the program has ended. */
const LOOK_MS = 500;

const log = (...parts: unknown[]) => console.error('[MCP Startup]', ...parts);

/** Serves until a signal comes or the client closes standard input. */
export async function startMCPServer(protocolOutput: Writable): Promise<void> {
  followTimeZone();
  const hasRuntime = isRuntimePresent();
  log(hasRuntime ? 'Mem0 功能可用（完整版）' : 'Mem0 功能不可用（精简版，缺少 AI 依赖）');

  let server: MCPServer | undefined;
  let memory: Mem0Service | undefined;
  onEnd(async () => {
    await server?.stop();
    await memory?.close();
    getDatabaseManager().close();
  });

  try {
    log('正在初始化 Zezar MCP Server...');
    const settings = await openStore();
    log('初始化服务...');
    const services = {
      noteService: new NoteService(),
      todoService: new TodoService(),
      tagService: new TagService(),
      aiService: new AIService(settings),
    };
    if (hasRuntime) memory = createMemory();
    else log('跳过 Mem0（精简版）');
    await services.aiService.initialize();
    const mem0Service = await startMemory(memory);

    log('启动 MCP Server...');
    server = new MCPServer({
      ...services,
      mem0Service,
      startMemory: () => startMemory(memory),
      // Else an older database that is copied over this one a moment later would get what was just written.
      afterCall: () => tryTo(() => getDatabaseManager().emptyJournal()),
    });
    await server.start(protocolOutput);
    log('Zezar MCP Server 已就绪！');
  } catch (error) {
    log('启动失败:', error);
    process.exit(1);
  }
}

async function openStore(): Promise<SettingDAO> {
  keepPrivate(getUserDataPath());
  log('用户数据路径:', getUserDataPath());
  log('数据库路径:', getStandardPath());
  await getDatabaseManager().initialize(getStandardPath());

  log('检查 MCP 开关状态...');
  const settings = new SettingDAO();
  if (String(settings.get('mcpEnabled')?.value) === 'true') log('✓ MCP 服务已启用');
  else {
    log('⚠️  MCP 服务未在 Zezar 中启用');
    log('但独立 MCP Server 可以继续运行');
    log('提示：在 Zezar 设置中启用 MCP 可以获得更好的集成体验');
  }
  return settings;
}

/** It downloads no model and renews no vectors: both are the program's work. */
function createMemory(): Mem0Service | undefined {
  try {
    const memory = new Mem0Service(getStandardPath(), getUserDataPath());
    log('初始化 Mem0 服务...');
    return memory;
  } catch (error) {
    log('Mem0 服务实例化失败:', errorMessage(error));
    return undefined;
  }
}

/** Answers the memory when it can be used. */
async function startMemory(memory: Mem0Service | undefined): Promise<Mem0Service | undefined> {
  const result = (await memory?.initialize()) ?? null;
  if (result?.success === false) log('⚠️  Mem0 服务初始化失败，但继续启动');
  log('Mem0 初始化结果:', result);
  return result?.success ? memory : undefined;
}

function onEnd(cleanUp: () => Promise<void>): void {
  let isEnding = false;
  const end = async () => {
    if (isEnding) return;
    isEnding = true;
    log('正在关闭 MCP Server...');
    await cleanUp().catch((error) => log('关闭失败:', error));
    process.exit(0);
  };
  process.on('SIGINT', end).on('SIGTERM', end);
  process.stdin.once('end', end);
  setInterval(() => {
    // Else a client writes on into a file that nobody reads any more. Its next start serves the new one.
    if (getDatabaseManager().isReplaced()) void end();
    else getDatabaseManager().emptyIdleJournal();
  }, LOOK_MS).unref();
}
