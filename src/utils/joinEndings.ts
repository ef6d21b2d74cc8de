/** Ends several things at once, such as listeners. What could not begin has no ending. */
export function joinEndings(...endings: readonly ((() => unknown) | undefined)[]): () => void {
  return () => {
    for (const end of endings) end?.();
  };
}
