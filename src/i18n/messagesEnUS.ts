import * as namespaces from './en-US';
import type { messagesZhCN } from './messagesZhCN';

/** All texts in English. The search fields' own (`filters`) are always Chinese. */
export const messagesEnUS: Omit<typeof messagesZhCN, 'filters'> = { ...namespaces };
