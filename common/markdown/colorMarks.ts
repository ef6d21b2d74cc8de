import { TEXT_COLOR } from './colors';

/** Where notes would read `@article{…}` or `{red}…{/}` as a coloured text: the mark to escape. */
export const COLOR_MARKS = String.raw`@(?=(?:${TEXT_COLOR})\{)|(?<=\{)\/(?=(?:color)?\})`;
