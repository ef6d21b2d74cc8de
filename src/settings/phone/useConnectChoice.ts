import { useEffect, useState } from 'react';
import type { ConnectOptions, ConnectPart } from '../../../common/types/sync/phoneConnect';
import { invokeChannel } from '../../api/bridge';

export type ChosenParts = Readonly<Record<ConnectPart, boolean>>;

/** What can go to the phone, and what of it the user wants to. A wish outlasts the time in which it can't be met. */
export function useConnectChoice() {
  const [options, setOptions] = useState<ConnectOptions>();
  const [wishes, setWishes] = useState<ChosenParts>({ sync: true, ai: false, stt: false });

  useEffect(() => {
    const load = () =>
      invokeChannel('sync:connect-options').then(setOptions, (error) =>
        console.error('读取连接选项失败:', error),
      );
    void load();
    window.addEventListener('focus', load);
    return () => window.removeEventListener('focus', load);
  }, []);

  const counts = (part: ConnectPart) => wishes[part] && Boolean(options?.[part].available);
  const chosen: ChosenParts = { sync: counts('sync'), ai: counts('ai'), stt: counts('stt') };
  const flip = (part: ConnectPart) => setWishes((last) => ({ ...last, [part]: !last[part] }));
  return { options, chosen, flip };
}
