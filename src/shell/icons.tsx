/**
 * Draws small SVG icons in the colour of the surrounding text, hidden from screen readers.
 * WindowIcon picks its path from SHAPES by key, so a new shape needs only an entry there.
 */
export function PinIcon() {
  return (
    <svg viewBox="0 0 24 24" width="16" height="16" fill="currentColor" aria-hidden="true">
      <path d="M8 3h8v2l-1.5 1v5l2.5 2.5V16h-4.2v5L12 22l-.8-1v-5H7v-2.5L9.5 11V6L8 5z" />
    </svg>
  );
}

const SHAPES = {
  minimize: 'M1 5.5h8',
  maximize: 'M1.5 1.5h7v7h-7z',
  close: 'M1.5 1.5l7 7M8.5 1.5l-7 7',
};

export function WindowIcon({ name }: { readonly name: keyof typeof SHAPES }) {
  return (
    <svg viewBox="0 0 10 10" width="10" height="10" fill="none" stroke="currentColor" aria-hidden="true">
      <path d={SHAPES[name]} />
    </svg>
  );
}
