import { useLayoutEffect, useRef, useState } from 'react';
import { isRecord } from '../../../common/isRecord';
import type { ExtensionPointCommand } from '../../api/plugins';
import { usePluginExtensions } from '../../store/plugins/usePluginExtensions';

export type TagCommandContext = {
  readonly currentTags: readonly string[];
  readonly noteContent: string;
  readonly noteId?: number;
};

/** The commands that plugins offer at a tag field. `onTags` is told the names that one of them has found. */
export function useTagCommands(context: TagCommandContext, onTags: (names: readonly string[]) => void) {
  const { extensions, executeExtension } = usePluginExtensions('tag-input', context);
  const [running, setRunning] = useState<ExtensionPointCommand>();
  const { noteId } = context;

  // A command may take its time: by then the field may hold other tags or another note, or be gone.
  const field = useRef<{ readonly noteId?: number; readonly onTags: typeof onTags }>(null);
  useLayoutEffect(() => {
    field.current = { noteId, onTags };
    return () => {
      field.current = null;
    };
  });

  const takeIn = (result: Readonly<Record<string, unknown>>) => {
    if (Array.isArray(result.allTags) && field.current?.noteId === noteId) {
      field.current?.onTags(result.allTags.filter((name) => typeof name === 'string'));
    }
    if (result.applied === true && noteId !== undefined) {
      window.dispatchEvent(new CustomEvent('plugin-note-updated', { detail: { noteId, result } }));
    }
  };
  const run = async (command: ExtensionPointCommand) => {
    setRunning(command);
    try {
      const answer = await executeExtension(command);
      if (!answer.success) throw new Error(answer.error);
      if (isRecord(answer.data)) takeIn(answer.data);
    } catch (error) {
      console.error('[TagInput] extension failed', error);
    } finally {
      setRunning(undefined);
    }
  };
  return { commands: extensions, running, run };
}
