import { afterAll, beforeAll, beforeEach } from 'vitest';
import { ModelServer } from './modelServer';

/** One model server for the tests of a file; each finds it without replies and without requests. */
export function useModelServer(): ModelServer {
  const server = new ModelServer();
  beforeAll(async () => {
    await server.start();
  });
  beforeEach(() => server.reset());
  afterAll(() => server.stop());
  return server;
}
