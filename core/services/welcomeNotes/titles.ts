/**
 * Titles by which the two welcome notes link to each other.
 */
export const WELCOME_TITLE = '欢迎使用 Zezar 4';
export const TIPS_TITLE = 'Zezar 使用技巧';
