import { useEffect, useState } from 'react';

type Subscribe<Data> = (listener: (data: Data) => void) => () => void;

/** What the core keeps for this window, and then every update of it. */
export function useLatest<Data>(
  isData: (value: unknown) => value is Data,
  subscribe: Subscribe<Data>,
): Data | undefined {
  const [latest, setLatest] = useState<Data>();

  useEffect(() => {
    const unsubscribe = subscribe(setLatest);
    appBridge.window.getInitData().then((answer) => {
      const data = answer.success ? answer.data : undefined;
      // An update that came meanwhile is newer.
      if (isData(data)) setLatest((current) => current ?? data);
    }, console.error);
    return unsubscribe;
  }, [isData, subscribe]);
  return latest;
}

export function isRecordWith<Name extends string>(
  name: Name,
  value: unknown,
): value is Record<Name, unknown> {
  return typeof value === 'object' && value !== null && name in value;
}
