import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import path from 'node:path';
import { listen } from '../freePort';
import { embeddingModel } from './embeddingModel';
import type { TestModel } from './onnx';
import { speechModel } from './speechModel';

export const MODEL_IDS = {
  base: 'Xenova/all-MiniLM-L6-v2',
  multilingual: 'Xenova/paraphrase-multilingual-MiniLM-L12-v2',
  speech: 'Xenova/whisper-tiny',
} as const;

/** Never to answer, to stop in the middle of the body, to hang up there, or a status. */
type HubFault = 'silent' | 'stall' | 'break' | number;

/** Offers the test models on the loopback, under the paths of the public hub. */
export class ModelHub {
  readonly models = new Map<string, TestModel>([
    [MODEL_IDS.base, embeddingModel()],
    [MODEL_IDS.multilingual, embeddingModel({ firstAxis: 100 })],
    [MODEL_IDS.speech, speechModel()],
  ]);
  /** The paths that were asked for. */
  readonly requests: string[] = [];
  fault: (path: string) => HubFault | undefined = () => undefined;
  url = '';
  private readonly server = createServer((request, response) => this.answer(request, response));

  async start(): Promise<this> {
    this.url = await listen(this.server);
    return this;
  }

  async stop(): Promise<void> {
    this.server.close().closeAllConnections();
    await once(this.server, 'close');
  }

  private answer({ url = '' }: IncomingMessage, response: ServerResponse): void {
    this.requests.push(url);
    const fault = this.fault(url);
    if (fault === 'silent') return;
    const [id = '', name = ''] = url.slice(1).split('/resolve/main/');
    const file = this.models.get(id)?.[name];
    if (file === undefined || typeof fault === 'number') {
      response.writeHead(typeof fault === 'number' ? fault : 404).end();
      return;
    }
    const body = Buffer.from(file);
    response.writeHead(200, { 'Content-Length': body.length });
    if (!fault) response.end(body);
    else response.write(body.subarray(0, body.length / 2), () => fault === 'break' && response.destroy());
  }
}

/** Puts a model where a download would have put it. */
export function installModel(userDataFolder: string, id: string = MODEL_IDS.base, model = embeddingModel()) {
  for (const [name, content] of Object.entries(model)) {
    const file = path.join(userDataFolder, 'models', id, name);
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, content);
  }
}
