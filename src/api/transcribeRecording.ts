import { decodeAudioUrl } from '../utils/media/speechAudio';
import { requireBridge } from './bridge';

/** What is said in the recording at an `app://` or web address. Nothing when that fails. */
export async function transcribeRecording(address: string): Promise<string | undefined> {
  try {
    const { stt } = requireBridge();
    const config = await stt.getConfig();
    const isOffline = config.success && config.data?.provider === 'offline';
    // The cloud service can't read WebM, and the core none but its own files.
    const mustDecode = isOffline || /^http|\.webm$/i.test(address);
    const recording = mustDecode ? await decodeAudioUrl(address) : address.replace(/^app:\/\//i, '');
    const answer = await stt.transcribe(recording);
    return answer.success ? answer.data?.text : undefined;
  } catch (error) {
    console.error('转文字失败:', error);
    return undefined;
  }
}
