const DAY_MS = 86400000;

/** Whether a time lies within the last 24 hours. False if there is none. */
export const isOfLastDay = (time: unknown): boolean => typeof time === 'number' && Date.now() - time <= DAY_MS;
