/**
 * Draws the small signs of the title bar in the colour of the surrounding text, hidden from screen
 * readers because the buttons around them have labels.
 */
const SHAPES = {
  minimize: 'M1 5.5h8',
  maximize: 'M1.5 1.5h7v7h-7z',
  close: 'M1.5 1.5l7 7M8.5 1.5l-7 7',
};

/** Thin and without colour, like those that systems draw. */
export function WindowIcon({ name }: { readonly name: keyof typeof SHAPES }) {
  // At 10 pixels a stroke centred on 5.5 fills exactly the row from 5 to 6.
  return (
    <svg viewBox="0 0 10 10" width="10" height="10" fill="none" stroke="currentColor" aria-hidden="true">
      <path d={SHAPES[name]} />
    </svg>
  );
}

export function MinibarIcon() {
  return (
    <svg viewBox="0 0 16 16" width="16" height="16" fill="currentColor" aria-hidden="true">
      <rect x="3" y="4.5" width="10" height="2.5" rx="1.25" />
      <rect x="3" y="9" width="10" height="2.5" rx="1.25" />
    </svg>
  );
}
