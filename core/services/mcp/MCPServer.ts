import type { Writable } from 'node:stream';
import type { Server } from '@modelcontextprotocol/sdk/server/index.js';
import type { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import type { CallToolRequest, CallToolResult, Tool } from '@modelcontextprotocol/sdk/types.js';
import { errorMessage } from '../../../common/errorMessage';
import { partTags } from '../../../common/parseTags';
import { numberOf } from '../../utils/givenValues';
import { answerInTurn } from '../answerInTurn';
import { logged } from '../attempt';
import { CLIP_TOOLS, WIDGET_TOOLS } from './tools/appTools';
import { ASSISTANT_TOOLS } from './tools/assistantTools';
import { expectArguments } from './tools/expectArguments';
import { NOTE_TOOLS, TAG_TOOLS } from './tools/noteTools';
import { TODO_TOOLS } from './tools/todoTools';
import type { McpServices, McpTool } from './types';

const COMMON_TOOLS = [...NOTE_TOOLS, ...TODO_TOOLS, ...ASSISTANT_TOOLS, ...TAG_TOOLS];
const ALL_TOOLS = [...CLIP_TOOLS, ...WIDGET_TOOLS, ...COMMON_TOOLS];

/** Offers notes, todos and memories to other AI programs, over the Model Context Protocol. */
export class MCPServer {
  server: Server | null = null;
  transport: StdioServerTransport | null = null;

  constructor(private readonly services: McpServices) {}

  /** A server of its own at each call, without a transport. The library loads now: most runs never need it. */
  async createServer(): Promise<Server> {
    const [{ Server }, { CallToolRequestSchema, ListToolsRequestSchema }] = await Promise.all([
      import('@modelcontextprotocol/sdk/server/index.js'),
      import('@modelcontextprotocol/sdk/types.js'),
    ]);
    const server = new Server({ name: 'Zezar', version: '1.0.0' }, { capabilities: { tools: {} } });
    server.setRequestHandler(ListToolsRequestSchema, () => ({ tools: this.getToolDefinitions() }));
    server.setRequestHandler(CallToolRequestSchema, (request) =>
      this.handleToolCall(request, nameClient(server)),
    );
    // It knows nothing yet of what an earlier run was given.
    server.oninitialized = () => {
      this.services.todoService.readTodos.forget(nameClient(server));
      this.services.noteService.readNotes.forget(nameClient(server));
    };
    return server;
  }

  /** Serves over standard input and output. */
  async start(output: Writable = process.stdout): Promise<void> {
    return logged('[MCP Server] 启动', async () => {
      const { StdioServerTransport } = await import('@modelcontextprotocol/sdk/server/stdio.js');
      this.server = await this.createServer();
      this.transport = new StdioServerTransport(process.stdin, output);
      await this.server.connect(this.transport);
      console.error('[MCP Server] 已启动，通过 stdio 通信');
    });
  }

  async stop(): Promise<void> {
    if (!this.server) return;
    await this.server.close();
    console.error('[MCP Server] 已停止');
  }

  getToolDefinitions(): Tool[] {
    return [...this.getAppOnlyToolDefinitions(), ...COMMON_TOOLS.map(toDefinition)];
  }

  getAppOnlyToolDefinitions(): Tool[] {
    const { clipService, widgetService } = this.services;
    return [...(clipService ? CLIP_TOOLS : []), ...(widgetService ? WIDGET_TOOLS : [])].map(toDefinition);
  }

  /** Only what throws is an error of the tool; a service's failed envelope is an answer like any other. */
  async handleToolCall(
    { params }: Pick<CallToolRequest, 'params'>,
    client = nameClient(),
  ): Promise<CallToolResult> {
    try {
      const tool = ALL_TOOLS.find(({ name }) => name === params.name);
      if (!tool) throw new Error(`Unknown tool: ${params.name}`);
      const args = readArguments(params.arguments);
      expectArguments(tool, args);
      const run = () => tool.run(args, this.services, client);
      return toResult(await answerInTurn(tool.asks, run));
    } catch (error) {
      console.error(`[MCP Server] 工具调用失败 (${params.name}):`, error);
      return { ...toResult({ error: errorMessage(error) }), isError: true };
    } finally {
      this.services.afterCall?.();
    }
  }
}

/** Models write "3" for 3, and what is remembered of a note or todo is found by its number. */
function readArguments(given: Readonly<Record<string, unknown>> = {}) {
  const { id, tags } = given;
  return {
    ...given,
    ...(id !== undefined && { id: numberOf(id) ?? id }),
    ...(tags !== undefined && { tags: partTags(tags) }),
  };
}

/** Over HTTP each request stands alone, so nothing tells one client from another. */
const nameClient = (server?: Server) => `mcp ${server?.getClientVersion()?.name ?? ''}`;

function toDefinition({ name, description, properties = {}, required }: McpTool): Tool {
  return { name, description, inputSchema: { type: 'object', properties, ...(required && { required }) } };
}

function toResult(value: object): CallToolResult {
  return { content: [{ type: 'text', text: JSON.stringify(value, null, 2) }] };
}
