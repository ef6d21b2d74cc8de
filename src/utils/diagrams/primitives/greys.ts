/** The quiet colours of sketched controls, which should not look like a finished design. */
export const GREYS = {
  bar: '#fafafa',
  fill: '#f2f2f3',
  track: '#eef2f7',
  rule: '#e6e6e8',
  outline: '#d1d1d5',
  hint: '#9d9da5',
} as const;
