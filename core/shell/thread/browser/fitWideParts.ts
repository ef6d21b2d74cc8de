/**
 * What a document can't do by itself, as nothing in it runs: nobody can scroll on paper or a picture, and the browser
 * would shrink a whole page to its widest part. So this makes wide formulas smaller, by the `--fit` that their styles
 * heed, and tables that are still too wide. Reading and writing take turns, or the browser would lay out the page for
 * each formula.
 */
export const FIT_WIDE_PARTS = `{
  const formulas = [...document.querySelectorAll('.math-block, .math-inline')];
  const fitOf = (formula) => Number(formula.style.getPropertyValue('--fit') || 1);
  const setFit = (formula, fit) => formula.style.setProperty('--fit', fit);
  const placeOf = (element) => {
    const range = document.createRange();
    range.selectNodeContents(element);
    const { left, right } = range.getBoundingClientRect();
    // Styles write it, and the range knows only the text of the page.
    const number = element.querySelector('.tml-eqn')?.getBoundingClientRect();
    return { left, width: Math.max(right, number?.right ?? 0) - left };
  };
  // In a flexible row, each part grows with what it holds.
  const blockAround = (element) => {
    const around = element.parentElement;
    const isPart = getComputedStyle(around).display.endsWith('flex');
    return isPart || getComputedStyle(element).display.startsWith('inline') ? blockAround(around) : element;
  };
  const innerRight = (box) => {
    const { paddingRight, borderRightWidth } = getComputedStyle(box);
    return box.getBoundingClientRect().right - parseFloat(paddingRight) - parseFloat(borderRightWidth);
  };

  // A table grows with its formulas. The widest are made smaller, as far as it takes.
  for (const table of document.querySelectorAll('table:not(table table)')) {
    const inside = formulas.filter((formula) => table.contains(formula));
    const room = innerRight(table.parentElement) - table.getBoundingClientRect().left;
    const isTooWide = () => table.getBoundingClientRect().width > room + 1;
    if (inside.length === 0 || !isTooWide()) continue;
    const widths = inside.map((formula) => placeOf(formula).width);
    const limit = (widest) =>
      inside.forEach((formula, index) => setFit(formula, Math.min(1, widest / widths[index])));
    let fits = room / Math.max(...[...table.rows].map((row) => row.cells.length)) / 2;
    for (let tooWide = room; tooWide - fits > 4; ) {
      const middle = (fits + tooWide) / 2;
      limit(middle);
      if (isTooWide()) tooWide = middle;
      else fits = middle;
    }
    limit(fits);
  }

  for (let round = 0; round < 5; round++) {
    const ratios = formulas.map((formula) => {
      const { left, width } = placeOf(formula);
      return Math.max(0.1, (innerRight(blockAround(formula)) - left) / width);
    });
    // Signs and gaps don't shrink evenly, so one round is not enough.
    for (const [index, formula] of formulas.entries()) {
      if (ratios[index] < 1) setFit(formula, fitOf(formula) * ratios[index] * 0.995);
    }
  }

  // Dozens of columns can't get narrower, and the last ones would be cut off.
  for (const table of document.querySelectorAll('table:not(table table)')) {
    const room = innerRight(table.parentElement) - table.getBoundingClientRect().left;
    // Lines stay as thick as they are.
    for (let round = 0; round < 5; round++) {
      const { width } = table.getBoundingClientRect();
      // Only the layout rounds the fractions of a padding.
      if (width > room + 1) table.style.zoom = (Number(table.style.zoom) || 1) * (room / width) * 0.995;
    }
  }
}`;
