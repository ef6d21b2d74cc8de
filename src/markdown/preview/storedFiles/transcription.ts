/*
 * Makes a button and a hidden output for the text of a recording. A click locks the button until
 * the answer is there, then either shows the text or a failure sign that gives way to the first
 * label after a while.
 */
import { transcribeRecording } from '../../../api/transcribeRecording';
import { reportFailure } from '../../../ui/notify/notify';
import { makeElement } from '../makeElement';

const FAILURE_MS = 2000;
const START = '🗣 转文字';

/** The button that has a recording written down, and the place for the text. */
export function createTranscription(address: string): readonly [HTMLButtonElement, HTMLElement] {
  const button = makeElement('button', { type: 'button', className: 'markdown-audio-transcribe' }, START);
  const output = makeElement('div', { className: 'markdown-audio-text', hidden: true });
  let timer: ReturnType<typeof setTimeout> | undefined;

  button.addEventListener('click', async () => {
    // A timer left from an earlier failure would put the first label over the running state.
    clearTimeout(timer);
    button.disabled = true;
    button.textContent = '⏳ 转文字中…';
    const text = await transcribeRecording(address).catch((error) => reportFailure(error, '转文字'));
    button.disabled = false;
    // An empty text counts as a failure, and text from an earlier success stays shown.
    if (text) {
      output.textContent = text;
      output.hidden = false;
      button.textContent = '🗣 重新转文字';
      return;
    }
    button.textContent = '❌ 转文字失败';
    timer = setTimeout(() => {
      button.textContent = START;
    }, FAILURE_MS);
  });
  return [button, output];
}
