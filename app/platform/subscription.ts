/** Returned when a listener is added. */
export type Subscription = { remove(): void };
