/**
 * The factor from binary megabytes to bytes: 1,048,576.
 */
export const MB = 1024 * 1024;
