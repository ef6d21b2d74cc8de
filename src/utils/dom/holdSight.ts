/** Answers how to bring the blocks in sight back to their places on the screen, once others have come or gone above them. */
export function holdSight(scroller: Element, text: Element): () => void {
  const view = scroller.getBoundingClientRect();
  const { scrollTop } = scroller;
  const before = [...text.children];
  const inSight = before
    .map((block, index) => ({ block, index, words: block.textContent, box: block.getBoundingClientRect() }))
    .filter(({ words, box }) => /\S/.test(words) && box.bottom > view.top && box.top < view.bottom);
  // Who writes looks at the caret.
  const caret = text.contains(document.activeElement) ? (getSelection()?.anchorNode ?? null) : null;
  const marks = [...inSight.filter(({ block }) => block.contains(caret)), ...inSight];

  return () => {
    const after = [...text.children];
    const growth = after.length - before.length;
    for (const { index, words, box } of marks) {
      const distance = (place: number) => Math.min(Math.abs(place - index), Math.abs(place - index - growth));
      const [place] = after
        .flatMap((block, at) => (block.textContent === words ? at : []))
        .sort((one, other) => distance(one) - distance(other));
      const found = place === undefined ? undefined : after[place];
      if (!found) continue;
      scroller.scrollTop += found.getBoundingClientRect().top - box.top;
      return;
    }
    scroller.scrollTop = scrollTop;
  };
}
