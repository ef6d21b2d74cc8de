/** Ends the wait with the message. The request itself goes on. */
export function waitAtMost<Answer>(
  limitMs: number,
  message: string,
  request: Promise<Answer>,
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), limitMs);
    request.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
