import * as namespaces from './en-US';

/** All texts in English. The search fields' own (`filters`) are always Chinese. */
export const messagesEnUS = { ...namespaces };
