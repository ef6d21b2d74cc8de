import { beforeEach, vi } from 'vitest';
import type { ToolArguments } from '../../../common/types/ai/conversation';
import { useModelServer } from '../../../tests/support/peers/useModelServer';
import { AIService } from '../aiService/AIService';
import { AIChatService } from '.';
import type { ExecutionOptions } from './execution/ToolExecution';
import { useToolServices } from './tools/testTools';
import type { ToolServices } from './tools/types';

type Optional = { -readonly [Name in 'mem0Service' | 'widgetService']?: ToolServices[Name] };

/** Gives each test of a file a fresh assistant, on a real database and with the real clients at the model server. */
export function useTestChat() {
  const { manager, noteDAO, todoDAO, settingDAO } = useToolServices();
  const server = useModelServer();
  const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() };

  function build() {
    const optional: Optional = {};
    const aiService = new AIService(settingDAO, logger);
    return { optional, aiService, chat: new AIChatService(aiService, noteDAO, todoDAO, optional, logger) };
  }

  const world = {
    ...build(),
    manager,
    noteDAO,
    todoDAO,
    server,
    logger,
    /** Answers what the model would read. */
    call: async (name: string, args: ToolArguments, options?: ExecutionOptions) =>
      JSON.parse(await world.chat._executeTool(name, args, options)),
    /** Nothing is left but what is stored. */
    restart: () => void Object.assign(world, build()),
  };
  beforeEach(async () => {
    world.restart();
    await world.aiService.saveConfig(server.config());
  });
  return world;
}
