import type { ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { AppResponse } from '../../types/addresses';

/** Settles when all is sent, or when the client has gone away: its stream then ends with it. */
export async function sendResponse(response: ServerResponse, answer: AppResponse): Promise<void> {
  const { status, headers, body } = answer;
  response.statusCode = status;
  response.setHeaders(new Headers(headers));
  const isHead = response.req.method === 'HEAD';
  if (!(body instanceof Readable)) {
    response.end(isHead ? undefined : body);
    return;
  }
  if (isHead) {
    body.destroy();
    response.end();
    return;
  }
  await pipeline(body, response).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ERR_STREAM_PREMATURE_CLOSE') throw error;
  });
}
