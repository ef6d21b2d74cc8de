import type { AppResponse } from '../../shell';

/** What the handler answers when there is nothing to serve: a status and a short text. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }

  toResponse(): AppResponse {
    return { status: this.status, headers: { 'Content-Type': 'text/plain' }, body: this.message };
  }
}

export const forbidden = () => new Refusal(403, 'Forbidden');
export const fileNotFound = () => new Refusal(404, 'File not found');
