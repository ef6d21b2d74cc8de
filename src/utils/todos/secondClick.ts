/** Lists complete a todo by two clicks. Where one completes it, a second may still come by habit, for so long. */
export const SECOND_CLICK_MS = 1000;
