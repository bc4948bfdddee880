/** What is delayed stays hidden for this time, and then appears. */
export const HIDDEN_MS = 150;
export const APPEARING_MS = 50;
