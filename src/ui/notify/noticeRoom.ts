/** How far what is being written stays above the lower edge, where the editor's notices and its word count stand. */
export const NOTICE_ROOM = 72;
