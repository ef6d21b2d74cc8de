const MAX_BYTES = 64 * 2 ** 20;

/** The same answer, whose reading fails beyond the limit: one may never end, or unpack to a thousand times its length. */
export function limitSize(response: Response): Response {
  if (!response.body) return response;
  let size = 0;
  const count = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, answer) {
      size += chunk.length;
      if (size > MAX_BYTES) answer.error(new Error('服务器的回复过大，已中止'));
      else answer.enqueue(chunk);
    },
  });
  const limited = new Response(response.body.pipeThrough(count), response);
  // A response that is made by hand has none.
  return Object.defineProperty(limited, 'url', { value: response.url });
}
