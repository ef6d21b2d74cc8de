import type { DesktopSignal } from './signal';

/** What the desktop thread sends back: a place for the files, and where to put their paths, in the same order. */
interface FilesQuestion {
  files?: readonly File[];
  resolve?: (paths: readonly string[]) => void;
}

/**
 * Browsers keep the paths of files from pages, but the desktop can look them up. It is told of all files that the
 * user hands to the page. Answers the function that knows the paths found so far.
 */
export function watchFiles(signal: DesktopSignal): (file: unknown) => string {
  const paths = new WeakMap<object, string>();
  let unknown: File[] = [];

  function arrived(files: FileList | null | undefined): void {
    if (!files?.length) return;
    unknown.push(...files);
    signal({ type: 'files' });
  }
  addEventListener('drop', ({ dataTransfer }) => arrived(dataTransfer?.files), true);
  addEventListener('paste', ({ clipboardData }) => arrived(clipboardData?.files), true);
  const chosen = ({ target }: Event) => arrived(target instanceof HTMLInputElement ? target.files : null);
  addEventListener('change', chosen, true);

  addEventListener('zezar-desktop-files', (event) => {
    if (!(event instanceof CustomEvent)) return;
    event.stopImmediatePropagation();
    const question: FilesQuestion = event.detail;
    const files = unknown;
    unknown = [];
    question.files = files;
    question.resolve = (found) => {
      for (const [index, file] of files.entries()) paths.set(file, found[index] ?? '');
    };
  });

  return (file) => (typeof file === 'object' && file !== null && paths.get(file)) || '';
}
