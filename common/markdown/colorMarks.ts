/** Where notes would read `@article{…}` or `{red}…{/}` as a coloured text: the mark to escape. */
export const COLOR_MARKS = String.raw`@(?=(?:#\w+|rgba?\([\w\s.,%/]*\)|[A-Za-z][A-Za-z-]*)\{)|(?<=\{)\/(?=(?:color)?\})`;
