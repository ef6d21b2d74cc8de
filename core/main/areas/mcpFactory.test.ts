/*
 * Runs `createMcpFactory` against real services and talks to its servers through real MCP clients,
 * joined in memory instead of over HTTP. One test follows the whole life: a call before the
 * services exist, two clients side by side, and one of them leaving.
 */
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { InMemoryTransport } from '@modelcontextprotocol/sdk/inMemory.js';
import { expect, it, onTestFinished, vi } from 'vitest';
import { callMcpTool } from '../../../tests/support/peers/mcpClient';
import { SettingDAO } from '../../dao/SettingDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { AIService } from '../../services/aiService/AIService';
import { useMemory } from '../../services/memory/testMemory';
import { NoteService } from '../../services/notes/NoteService';
import type { ServiceTable } from '../../services/serviceTable';
import { TagService } from '../../services/tags/TagService';
import { TodoService } from '../../services/todos/TodoService';
import { createMcpFactory } from './mcpFactory';

const memory = useMemory();

it('waits for the services, then gives each client a server of its own over them', async () => {
  const services: ServiceTable = {};
  const createMcpServer = createMcpFactory(services);
  const connect = async () => {
    const [near, far] = InMemoryTransport.createLinkedPair();
    // The server's end is connected first: the client's `connect` waits for an answer to its
    // handshake, which nobody would give otherwise.
    await (await createMcpServer()).connect(far);
    const client = new Client({ name: 'test', version: '1' });
    await client.connect(near);
    onTestFinished(() => client.close());
    return client;
  };
  // The table is still empty. The failed call must leave nothing behind, as the same factory has
  // to succeed below.
  await expect(createMcpServer()).rejects.toThrow();

  const { manager } = memory;
  services.noteService = new NoteService(manager);
  services.tagService = new TagService(new TagDAO(manager));
  services.todoService = new TodoService(new TodoDAO(manager), services.tagService);
  services.aiService = new AIService(new SettingDAO(manager));
  services.mem0Service = memory.service;
  const announced = vi.fn();
  services.todoService.on('todo-created', announced);

  const [first, second] = [await connect(), await connect()];
  await callMcpTool(first, 'create_todo', { content: 'Call back' });
  await callMcpTool(first, 'add_memory', { messages: 'Drinks coffee' });
  // The second client is already connected, so this shows that closing one server leaves the other
  // and the shared services working.
  await first.close();
  // The listener sits on the service in the table, so the tool must have gone through that very
  // object.
  expect(announced).toHaveBeenCalledOnce();
  expect(await callMcpTool(second, 'search_memories', { query: 'coffee' })).toMatchObject({
    data: [{ content: 'Drinks coffee' }],
  });
});
