/*
 * Folds the events of one WebSocket into a single promise. Each message is decoded and passed to
 * `readResponse`, whose text replaces the text held so far. A last response, a failure, the timer
 * or the closing of the connection settles the promise, whichever comes first; later events change
 * nothing.
 */
import type { WebSocket } from 'ws';
import { isRecord } from '../../../common/isRecord';
import { explainCertificate } from '../../shell';
import { errorCode } from '../../utils/codedError';
import { decodeFrame, SUCCESS } from './frames';

/** Listens to the service until its last response, and closes the connection. */
export async function awaitTranscript(socket: WebSocket, timeLimitMs: number): Promise<string> {
  let timer: NodeJS.Timeout | undefined;
  let text = '';
  try {
    return await new Promise((resolve, reject) => {
      timer = setTimeout(() => {
        // Rejects before `terminate`, whose close event would otherwise resolve with a partial
        // text.
        reject(new Error('识别超时（120s）'));
        socket.terminate();
      }, timeLimitMs);
      socket.on('message', (data: Buffer, isBinary) => {
        try {
          const response = readResponse(isBinary ? decodeFrame(data) : JSON.parse(data.toString()));
          // An empty text keeps the former one, so a bare last response still yields what was
          // heard.
          text = response.text || text;
          if (response.isLast) resolve(text);
        } catch (error) {
          // A throw in a listener doesn't reach the promise by itself.
          reject(error);
        }
      });
      socket.on('error', (error) =>
        reject(new Error(explainCertificate(errorCode(error)) ?? `WebSocket 错误: ${error.message}`)),
      );
      // Closing without a last response still counts as success once there is text.
      socket.on('close', () => (text ? resolve(text) : reject(new Error('连接关闭但未收到识别结果'))));
    });
  } finally {
    clearTimeout(timer);
    socket.close();
  }
}

/** Each response carries all the text so far, or none. */
function readResponse(response: unknown): { readonly text: string; readonly isLast: boolean } {
  const fields = isRecord(response) ? response : {};
  // A missing code counts as failure, a missing sequence as "more to come": -3 is last, 0 and 3
  // are not.
  const code = fields.code ?? -1;
  const sequence = Number(fields.sequence ?? 0);
  console.log(`[STT] resp code=${code} seq=${sequence}`);
  if (code !== SUCCESS) throw new Error(`识别失败(${code}): ${fields.message ?? ''}`);
  const best: unknown = Array.isArray(fields.result) ? fields.result[0] : undefined;
  return { text: isRecord(best) && typeof best.text === 'string' ? best.text : '', isLast: sequence < 0 };
}
