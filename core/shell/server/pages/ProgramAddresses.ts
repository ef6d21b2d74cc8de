import type { AppAddresses, AppRequest, AppResponse, HeaderHook } from '../../types/addresses';
import { fetchFile } from '../http/fetchFile';

type Handler = (request: AppRequest) => Promise<AppResponse>;

/** What stands behind `app://`, once somebody has said what that is. */
export class ProgramAddresses implements AppAddresses {
  readonly fetchFile = fetchFile;
  private handler: Handler = async () => ({ status: 503, body: 'Not ready' });
  private hook: HeaderHook = (_url, headers) => headers;

  setHandler(handler: Handler): void {
    this.handler = handler;
  }

  setHeaderHook(hook: HeaderHook): void {
    this.hook = hook;
  }

  async answer(request: AppRequest): Promise<AppResponse> {
    const answer = await this.handler(request);
    // Here all addresses share the origin of the pages. Shown as a document, each keeps to an origin of its own, or a
    // picture with a script in it could reach the bridge of the page around it.
    const headers = this.changeHeaders(request.url, answer.headers ?? {});
    const policy = new Headers(headers).get('content-security-policy') ?? '';
    // One with a sandbox of its own may allow more, such as a widget's forms.
    return /\bsandbox\b/.test(policy)
      ? { ...answer, headers }
      : addPolicy({ ...answer, headers }, 'sandbox allow-scripts');
  }

  changeHeaders(...args: Parameters<HeaderHook>): ReturnType<HeaderHook> {
    return this.hook(...args);
  }
}

/** Policies add up: the browser allows what all of them allow. */
export function addPolicy(answer: AppResponse, policy: string): AppResponse {
  const headers = new Headers(answer.headers);
  headers.append('content-security-policy', policy);
  return { ...answer, headers: Object.fromEntries(headers) };
}
