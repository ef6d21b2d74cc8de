import { TooLargeError } from '../../TooLargeError';

/** The same answer, whose reading fails beyond the limit: one may never end, or unpack to a thousand times its length. */
export function limitSize(response: Response, maxBytes: number): Response {
  if (!response.body || maxBytes === Number.POSITIVE_INFINITY) return response;
  let size = 0;
  const count = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, answer) {
      size += chunk.length;
      if (size > maxBytes) answer.error(new TooLargeError());
      else answer.enqueue(chunk);
    },
  });
  const { url, ok, status, statusText, headers } = response;
  const limited = new Response(response.body.pipeThrough(count), { headers });
  // One that is made by hand has no address, and refuses some of what servers send, such as a status of 999.
  const line = Object.entries({ url, ok, status, statusText });
  return Object.defineProperties(limited, Object.fromEntries(line.map(([name, value]) => [name, { value }])));
}
