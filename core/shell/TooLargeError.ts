/** An answer is longer than its reader can take. */
export class TooLargeError extends Error {
  constructor() {
    super('服务器的回复过大，已中止');
  }
}
