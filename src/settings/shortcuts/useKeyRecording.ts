import { useEffect, useEffectEvent, useState } from 'react';
import { isTypingKey } from '../../../common/shortcutEntries';
import type { PressedKeys } from '../../../common/shortcutMatch';
import { isMac } from '../../store/main/isMac';
import { validateShortcut } from '../../utils/shortcuts/keyTexts';
import { captureKeys, swallow } from './captureKeys';

interface Recording {
  /** Those pressed so far. */
  readonly keys: readonly string[];
  /** Why the last combination can't be had. */
  readonly error?: string;
}

const MODIFIER_KEYS = ['Control', 'Meta', 'Alt', 'Shift'];

/** From `start` until a combination is complete and valid, or the user gives up. */
export function useKeyRecording(onRecorded: (combination: string) => void) {
  const [recording, setRecording] = useState<Recording>();
  const stop = () => setRecording(undefined);

  const hear = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Tab' && !event.ctrlKey && !event.metaKey && !event.altKey) return stop();
    swallow(event);
    if (event.key === 'Escape') return stop();
    // Enter, still held from starting the recording, is no choice.
    if (event.repeat) return;

    const { keys, isComplete } = readKeys(event);
    if (!isComplete) return setRecording((present) => ({ ...present, keys }));
    const validity = validateShortcut(keys.join('+'));
    if (!validity.valid) return setRecording({ keys, error: validity.error });
    stop();
    onRecorded(keys.join('+'));
  });
  const isRecording = recording !== undefined;
  useEffect(() => (isRecording ? captureKeys(hear) : undefined), [isRecording]);

  return { recording, start: () => setRecording({ keys: [] }), stop };
}

function readKeys({ key, ctrlKey, metaKey, altKey, shiftKey }: PressedKeys) {
  // On macOS these are two keys, and a shortcut answers to the one that was pressed.
  const isCommand = isMac && metaKey;
  const modifiers = [
    (ctrlKey || (metaKey && !isMac)) && 'Ctrl',
    isCommand && 'Cmd',
    altKey && 'Alt',
    shiftKey && 'Shift',
  ].filter((name) => name !== false);
  if (MODIFIER_KEYS.includes(key)) return { keys: modifiers, isComplete: false };
  const keys = [...modifiers, nameMainKey(key)];
  return { keys, isComplete: modifiers.length > 0 && !isTypingKey(keys.join('+')) };
}

function nameMainKey(key: string): string {
  if (key === ' ') return 'Space';
  return /^[a-z]$/.test(key) ? key.toUpperCase() : key;
}
