/** What a listener's registration gives back. */
export type Subscription = { remove(): void };
