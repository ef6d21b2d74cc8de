/** Whose memories the program reads and writes: it has one user. Only plugins name others. */
export const MEMORY_USER_ID = 'current_user';
