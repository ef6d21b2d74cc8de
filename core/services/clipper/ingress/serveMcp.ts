/*
 * Answers one MCP request: it reads the body, connects a new protocol server to a new transport
 * and lets that write the response.
 */
import type { MCPServer } from '../../mcp/MCPServer';
import type { Exchange } from './Exchange';
import { HttpError } from './HttpError';

const NOT_ALLOWED = { jsonrpc: '2.0', error: { code: -32000, message: 'Method not allowed.' }, id: null };

/** There are no sessions: each request has a protocol server of its own. */
export async function serveMcp(exchange: Exchange, createServer?: MCPServer['createServer']): Promise<void> {
  const { request, response } = exchange;
  if (!createServer) throw new HttpError(404, 'MCP 未启用', 'NOT_FOUND');
  if (request.method !== 'POST') {
    response.writeHead(405, { 'Content-Type': 'application/json', Allow: 'POST' });
    return void response.end(JSON.stringify(NOT_ALLOWED));
  }
  // Reading uses up the request's stream, so the parsed body is handed to the transport below.
  const body = await exchange.readBody();
  const { StreamableHTTPServerTransport } = await import(
    '@modelcontextprotocol/sdk/server/streamableHttp.js'
  );
  const server = await createServer();
  const transport = new StreamableHTTPServerTransport({ sessionIdGenerator: undefined });
  // Registered before anything is handled, so both are closed even if the caller leaves early.
  // `allSettled` keeps a failing close from becoming an unhandled rejection.
  response.once('close', () => void Promise.allSettled([transport.close(), server.close()]));
  await server.connect(transport);
  await transport.handleRequest(request, response, body);
}
