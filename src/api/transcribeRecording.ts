import { decodeAudioUrl } from '../utils/media/speechAudio';
import { requireBridge } from './bridge';

/** What is said in the recording at an `app://` or web address. Throws with a text for the user. */
export async function transcribeRecording(address: string): Promise<string> {
  const { stt } = requireBridge();
  const config = await stt.getConfig();
  if (config.success && !config.data?.enabled) throw new Error('语音转文字没有开启，请先在设置里打开');
  const isOffline = config.success && config.data?.provider === 'offline';
  // The cloud service can't read WebM, and the core none but its own files.
  const mustDecode = isOffline || /^http|\.webm$/i.test(address);
  const recording = mustDecode ? await decodeAudioUrl(address) : address.replace(/^app:\/\//i, '');
  const answer = await stt.transcribe(recording);
  if (!answer.success) throw new Error(answer.error);
  if (!answer.data?.text) throw new Error('录音里没有听到说话');
  return answer.data.text;
}
