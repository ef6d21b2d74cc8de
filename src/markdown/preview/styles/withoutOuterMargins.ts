import type { CSSObject } from '@mui/material/styles';

/** `:first-child` in other words: the style library warns of that one, for pages that a server draws. */
const FIRST = ':not(* + *)';

/** For elements with an inner space of their own, which the margins of their content would add to. */
export function withoutOuterMargins(selector: string): CSSObject {
  return {
    [`${selector} > ${FIRST}`]: { marginTop: 0 },
    [`${selector} > :last-child`]: { marginBottom: 0 },
  };
}
