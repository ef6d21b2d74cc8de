/*
 * Turns the events that arrive during a vault run into typed progress values. followProgress
 * listens on three channels for one direction, passes what it hears to a single callback, and
 * joins the three ways to stop into one. Payloads come in untyped, so onObsidianEvent drops those
 * that are not records, and the counts go through Number.
 */
import { inOneLine } from '../../../../common/cutText';
import { isRecord } from '../../../../common/isRecord';
import { joinEndings } from '../../../utils/joinEndings';

export type Direction = 'import' | 'export';

export type VaultProgress =
  | { readonly phase: 'started'; readonly total: number }
  | { readonly phase: 'processing'; readonly current: number; readonly total: number }
  | {
      readonly phase: 'completed';
      readonly successCount: number;
      readonly errorCount: number;
      /**
       * Counts all warnings, while failures holds errors first, then warnings, and leaves out
       * those without a message. So the length of failures need not equal the two counts added up.
       */
      readonly warningCount: number;
      /** What went wrong or was left out with which file or note. */
      readonly failures: readonly string[];
    };

/** Tells each step of the runs in one direction, whoever started them. Answers how to stop. */
export function followProgress(direction: Direction, tell: (progress: VaultProgress) => void): () => void {
  // Names the middle channel: obsidian-import-file-processing or obsidian-export-note-processing.
  // The other two carry the direction alone.
  const item = direction === 'import' ? 'file' : 'note';
  return joinEndings(
    onObsidianEvent(`${direction}-started`, ({ totalFiles, totalNotes }) =>
      tell({ phase: 'started', total: Number(direction === 'import' ? totalFiles : totalNotes) }),
    ),
    onObsidianEvent(`${direction}-${item}-processing`, ({ current, total }) =>
      tell({ phase: 'processing', current: Number(current), total: Number(total) }),
    ),
    onObsidianEvent(`${direction}-completed`, ({ successCount, errorCount, warnings, errors }) =>
      tell({
        phase: 'completed',
        successCount: Number(successCount),
        errorCount: Number(errorCount),
        warningCount: Array.isArray(warnings) ? warnings.length : 0,
        failures: [errors, warnings]
          .flatMap((issues) => (Array.isArray(issues) ? issues : []))
          // The address of a picture can hold the whole picture.
          .flatMap(({ context, message }) => (message ? `${inOneLine(`${context}`)}：${message}` : [])),
      }),
    ),
  );
}

function onObsidianEvent(
  name: string,
  hear: (payload: Readonly<Record<string, unknown>>) => void,
): () => void {
  const channel = `obsidian-${name}`;
  // Kept in a constant because removeListener needs the very function that was registered.
  const listener = (_event: unknown, payload: unknown) => isRecord(payload) && hear(payload);
  appBridge.on(channel, listener);
  return () => appBridge.removeListener(channel, listener);
}
