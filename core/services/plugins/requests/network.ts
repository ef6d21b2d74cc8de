/*
 * Makes HTTP requests for plugins through the shell and answers with a plain object in place of
 * the live response. readOptions narrows what the plugin sent, then the body is read whole and
 * decoded by its content type. The status is handed on as it comes, so nothing here turns an error
 * status into a rejection.
 */
import { messageWithCause } from '../../../../common/errorMessage';
import { fieldsOf } from '../../../../common/isRecord';
import { decodeBody } from '../../widgets/net/response';
import type { Fields, Scope } from './types';
import { givenText, requiredText, textOf } from './values';

export const network: Scope = {
  unknownAction: '未知的网络 RPC 动作',
  actions: {
    fetch: {
      permission: 'network:request',
      run: async (payload, { shell }) => {
        // Checked outside the try, so the message about a missing URL reaches the plugin
        // unchanged.
        const url = requiredText(payload.url, '缺少 URL 参数');
        try {
          const response = await shell.network.fetch(url, readOptions(fieldsOf(payload.options)));
          const { ok, status, statusText } = response;
          const bytes = Buffer.from(await response.arrayBuffer());
          return {
            ok,
            status,
            statusText,
            headers: Object.fromEntries(response.headers),
            data: decodeBody(bytes, response.headers.get('content-type') ?? ''),
          };
        } catch (error) {
          throw new Error(messageWithCause(error));
        }
      },
    },
  },
};

function readOptions({ method, headers, body }: Fields) {
  // Headers may be pairs or an object: { Accept: 'text/html' } becomes [['Accept', 'text/html']],
  // and no headers become an empty list.
  const pairs: unknown[][] = Array.isArray(headers) ? headers : Object.entries(fieldsOf(headers));
  return {
    redirect: 'follow',
    method: givenText(method),
    headers: pairs.map(([name, value]): [string, string] => [textOf(name), textOf(value)]),
    body: body instanceof Uint8Array || body instanceof ArrayBuffer ? body : givenText(body),
  } as const;
}
