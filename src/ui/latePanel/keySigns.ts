/** Stands for the key: pasted text has line breaks of its own. */
export const ENTER = '\uE00D';
/** Stands for the key, too. */
export const TAB = '\uE009';
