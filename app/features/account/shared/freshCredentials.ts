/** What somebody has just registered or chosen anew. */
export type Credentials = {
  account: string;
  password: string;
  /** The WeChat user of the last authorisation is to be bound to the account. */
  isBinding?: boolean;
};

let held: Credentials | undefined;

/**
 * The screens that say "done" sign in with these at one tap. They live in memory only, neither in the store nor in a
 * route, and go when that screen closes.
 */
export const freshCredentials = {
  keep: (credentials: Credentials): void => {
    held = credentials;
  },
  read: (): Credentials | undefined => held,
  forget: (): void => {
    held = undefined;
  },
};
