/** Of a long list of failures, the user sees the first few. */
export const MAX_REPORTED_ERRORS = 10;
