/*
 * Keeps a window's view of which file types the program opens, and switches single types on or
 * off. A request made before the settings are drawn can fill the first render; after mounting, the
 * hook reads again and repeats that on each sync. A switch shows at once and is taken back if
 * saving fails.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { ExternalFileTypes } from '../../../common/types/files/externalFile';
import { dataOf } from '../../api/requireData';
import { onSynced } from '../../store/onSynced';
import { notifyError } from '../../ui/notify/notify';
import { EarlyAnswer } from '../../utils/EarlyAnswer';

const early = new EarlyAnswer<void, ExternalFileTypes | undefined>(async () =>
  dataOf(await appBridge.externalFiles.getFileTypes()),
);

/** Before the settings are drawn. */
export const askForFileTypes = () => early.ask();

/** The core's file types, none until they have been read, and the way to switch one. */
export function useFileTypes() {
  // An early answer spares the first render an empty list; without one, both lists start empty.
  const [shown, setShown] = useState<ExternalFileTypes>(() => early.find() ?? { types: [], enabled: [] });
  useEffect(() => {
    const load = () => {
      appBridge.externalFiles.getFileTypes().then(
        (answer) => answer.success && answer.data && setShown(answer.data),
        (error) => console.warn('[Settings] 读取文件类型失败:', error),
      );
    };
    load();
    return onSynced(load);
  }, []);

  const switchType = async (id: string, isOn: boolean) => {
    // Taking the id out first keeps it from being listed twice: with a and b enabled, switching a
    // on gives b, a.
    const others = shown.enabled.filter((other) => other !== id);
    const enabled = isOn ? [...others, id] : others;
    setShown({ ...shown, enabled });
    try {
      const answer = await appBridge.externalFiles.setFileTypes(enabled);
      // A refusal is thrown so that it ends in the same catch as a failed call.
      if (!answer.success) throw new Error(answer.error);
      window.dispatchEvent(new Event('zezar:file-types-changed'));
    } catch (error) {
      notifyError(errorMessage(error) || '保存失败');
      setShown(shown);
    }
  };
  return { ...shown, switchType };
}
