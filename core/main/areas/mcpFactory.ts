import { requireService } from '../../ipc/failures';
import { MCPServer } from '../../services/mcp/MCPServer';
import type { ServiceTable } from '../../services/serviceTable';

/** Makes `createMcpServer`, which gives each HTTP request a protocol server of its own over the running services. */
export function createMcpFactory(services: ServiceTable): MCPServer['createServer'] {
  let tools: MCPServer | undefined;
  return async () => {
    tools ??= new MCPServer({
      noteService: requireService(services.noteService),
      todoService: requireService(services.todoService),
      tagService: requireService(services.tagService),
      aiService: requireService(services.aiService),
      mem0Service: services.mem0Service,
      clipService: services.clipService,
      widgetService: services.widgetService,
    });
    return tools.createServer();
  };
}
