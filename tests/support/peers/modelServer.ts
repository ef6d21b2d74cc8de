import { createServer, type IncomingHttpHeaders, request } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { type Fixture, type FixtureOpts, LLMock } from '@copilotkit/aimock';
import type { AiConfig } from '../../../common/types/ai/ai';
import { listen } from '../freePort';

export const MODEL_FORMATS = ['openai', 'anthropic'] as const;
export type ModelFormat = (typeof MODEL_FORMATS)[number];

export const MODEL_KEY = 'key-of-the-model-server';

/** A request as it came over the wire. */
interface SentRequest {
  readonly path: string;
  readonly headers: IncomingHttpHeaders;
  readonly text: string;
  readonly body: Readonly<Record<string, unknown>> & { readonly messages: readonly unknown[] };
  /** The names of the tools on offer, in either format. */
  readonly tools: readonly string[];
}

type Reply = string | Fixture['response'];

/**
 * A language model that says what a test tells it to, streamed in both formats. Requests pass a front door that keeps
 * them: the mock's own journal rewrites one format into the other and loses pictures and the tool choice on the way.
 */
export class ModelServer {
  /** For replies by rule instead of by turn. */
  readonly mock = new LLMock({ port: 0 });
  readonly requests: SentRequest[] = [];
  private readonly door = createServer();
  private readonly waiting: symbol[] = [];
  private address = '';

  async start(): Promise<this> {
    await this.mock.start();
    this.door.on('request', async (incoming, outgoing) => {
      const bytes = await buffer(incoming).catch(() => null);
      if (!bytes) return;
      const { url: path = '', method, headers } = incoming;
      this.requests.push(readRequest(path, headers, bytes.toString()));
      const onward = request(this.mock.url + path, { method, headers, agent: false }, (answer) => {
        outgoing.writeHead(answer.statusCode ?? 500, answer.headers);
        // A cut of the mock's connection is passed on as one, behind what had come.
        answer.on('error', () => outgoing.socket?.end()).pipe(outgoing);
      });
      outgoing.on('close', () => onward.destroy());
      onward.on('error', () => outgoing.socket?.end()).end(bytes);
    });
    this.address = await listen(this.door);
    return this;
  }

  get url(): string {
    return this.address;
  }

  /** The settings that lead here. */
  config(apiFormat: ModelFormat = 'openai') {
    return {
      enabled: true,
      provider: 'custom',
      apiFormat,
      apiUrl: `${this.url}/v1`,
      apiKey: MODEL_KEY,
      model: 'test-model',
    } satisfies Partial<AiConfig>;
  }

  /** Replies for the next requests, one each. A request that finds none left fails. */
  reply(...replies: readonly Reply[]): this {
    for (const reply of replies) this.replyWith(reply, {});
    return this;
  }

  /** One reply that comes in a special way: slowly, in pieces of a size, or cut off. */
  replyWith(reply: Reply, manner: FixtureOpts): this {
    const turn = Symbol();
    this.waiting.push(turn);
    const response: Fixture['response'] = (sent) => {
      this.waiting.shift();
      if (typeof reply === 'string') return { content: reply };
      return typeof reply === 'function' ? reply(sent) : reply;
    };
    this.mock.addFixture({ match: { predicate: () => this.waiting[0] === turn }, response, ...manner });
    return this;
  }

  reset(): void {
    this.mock.clearFixtures();
    this.waiting.length = 0;
    this.requests.length = 0;
  }

  async stop(): Promise<void> {
    this.door.closeAllConnections();
    this.door.close();
    await this.mock.stop();
  }
}

export function startModelServer(): Promise<ModelServer> {
  return new ModelServer().start();
}

/** A reply that calls one tool. */
export function callTool(name: string, args: object = {}) {
  return callTools([name, args]);
}

export function callTools(...calls: readonly (readonly [name: string, args: object])[]) {
  return { toolCalls: calls.map(([name, args]) => ({ name, arguments: JSON.stringify(args) })) };
}

function readRequest(path: string, headers: IncomingHttpHeaders, text: string): SentRequest {
  const body = JSON.parse(text);
  const offered: { name?: string; function?: { name: string } }[] = body.tools ?? [];
  return { path, headers, text, body, tools: offered.map((tool) => tool.function?.name ?? tool.name ?? '') };
}
