const AHEAD = 32;

interface FileInTurn<Content> {
  readonly filePath: string;
  /** From 1. */
  readonly number: number;
  readonly content: Promise<Content>;
}

/** Goes through files in their order. While one is in work, the next few are being read. */
export function* readAhead<Content>(
  files: readonly string[],
  read: (filePath: string) => Promise<Content>,
): Generator<FileInTurn<Content>> {
  const started: FileInTurn<Content>[] = [];
  for (const [index, filePath] of files.entries()) {
    const content = read(filePath);
    content.catch(() => {}); // Told when it is this file's turn.
    started.push({ filePath, number: index + 1, content });
    const next = index < AHEAD ? undefined : started.shift();
    if (next) yield next;
  }
  yield* started;
}
