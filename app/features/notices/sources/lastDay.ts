const DAY_MS = 86400000;

/** Whether it happened within the last 24 hours; false for what has no time. */
export const isOfLastDay = (time: unknown): boolean => typeof time === 'number' && Date.now() - time <= DAY_MS;
