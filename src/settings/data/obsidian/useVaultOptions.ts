import { useEffect, useState } from 'react';
import type { Outcome } from './vaultRequests';

const NAME = 'obsidian';

/** The options of the importer or the exporter, none until they are read. The core gets each change at once. */
export function useVaultOptions<Options extends object>(
  read: (name: string) => Promise<Outcome<Options | null>>,
  write: (name: string, options: Options) => unknown,
) {
  const [options, setOptions] = useState<Options | null>(null);
  useEffect(() => {
    void read(NAME).then((outcome) => outcome.success && setOptions(outcome.data));
  }, [read]);

  const change = <Key extends keyof Options>(key: Key, value: Options[Key]) => {
    if (!options) return;
    const changed = { ...options, [key]: value };
    setOptions(changed);
    write(NAME, changed);
  };
  return { options, change };
}
