interface SpanningCell {
  readonly text: string;
  readonly colspan: number;
  readonly rowspan: number;
}

/** Puts each text into its column. The other places that a merged cell covers are empty. */
export function layOutCells(rows: readonly (readonly SpanningCell[])[]): string[][] {
  /** For each column the first row that no cell from above reaches into. */
  const freeFrom: number[] = [];
  return rows.map((cells, row) => {
    const texts: string[] = [];
    const skipCovered = () => {
      while ((freeFrom[texts.length] ?? 0) > row) texts.push('');
    };
    for (const { text, colspan, rowspan } of cells) {
      skipCovered();
      for (let at = 0; at < colspan; at += 1) {
        freeFrom[texts.length] = row + rowspan;
        texts.push(at === 0 ? text : '');
      }
    }
    skipCovered();
    return texts;
  });
}
