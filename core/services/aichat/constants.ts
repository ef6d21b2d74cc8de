/** What one request may hold, system prompt and history together, in estimated tokens. */
export const MAX_CONTEXT_TOKENS = 120_000;

/** How many memories of the user's profile the system prompt takes, and how much of each. */
export const PROFILE_INJECT_LIMIT = 8;
export const PROFILE_INJECT_CHARS = 120;
/** How many facts, the newest first, that the user has told the assistant to remember. */
export const FACTS_INJECT_LIMIT = 20;

/** Up to this length the current note goes into the context whole; a longer one as outline, head and tail. */
export const CURRENT_NOTE_INLINE_CHARS = 12_000;
/** No single piece of the current note is given to the model longer than this. */
export const CURRENT_NOTE_MAX_CHARS = 24_000;
