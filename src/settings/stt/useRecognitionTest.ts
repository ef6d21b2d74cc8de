import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { OpenDialogOptions } from '../../../common/types/system/dialog';
import { decodeAudioBlob } from '../../utils/media/speechAudio';
import { useSettingsPage } from '../shared/useSettingsPage';

export type RecognitionTest = ReturnType<typeof useRecognitionTest>;

const CHOOSER: OpenDialogOptions = {
  title: '选择音频文件进行识别测试',
  filters: [{ name: '音频文件', extensions: ['wav', 'mp3', 'm4a', 'ogg', 'flac', 'webm'] }],
  properties: ['openFile'],
};

/** Writes down a recording of the user's choice. The notice of what was heard stays: it can take long to read. */
export function useRecognitionTest() {
  const { showSnackbar } = useSettingsPage();
  const [isRecognising, setRecognising] = useState(false);

  /** The offline model takes one form of audio only, into which the page turns the file. */
  const tryOffline = async (file: Blob) => {
    setRecognising(true);
    try {
      const answer = await appBridge.stt.transcribe(await decodeAudioBlob(file));
      if (answer.success) showSnackbar(answer.data?.text || '未识别到语音', 'success', true);
      else showSnackbar(answer.error, 'error');
    } catch (error) {
      showSnackbar(errorMessage(error), 'error');
    } finally {
      setRecognising(false);
    }
  };

  const tryCloud = async () => {
    try {
      const { canceled, filePaths } = await appBridge.system.showOpenDialog(CHOOSER);
      if (canceled || !filePaths[0]) return;
      setRecognising(true);
      const answer = await appBridge.stt.transcribe(filePaths[0], {});
      if (!answer.success) return showSnackbar(`识别失败：${answer.error || '未知错误'}`, 'error');
      showSnackbar(
        answer.data?.text ? `识别结果：${answer.data.text}` : '识别完成，结果为空',
        'success',
        true,
      );
    } catch (error) {
      showSnackbar(`识别出错：${errorMessage(error)}`, 'error');
    } finally {
      setRecognising(false);
    }
  };
  return { isRecognising, tryOffline, tryCloud };
}
