/**
 * Plain answer objects that callers tell apart by their success flag.
 */
export const success = (data?: unknown) => ({ success: true, data });
export const failure = (error: string) => ({ success: false, error });
