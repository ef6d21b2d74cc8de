import * as namespaces from './zh-CN';

/** All texts in Chinese. Some screens read theirs from here, whatever the language. */
export const messagesZhCN = { ...namespaces };
