/** The login data of a new account or with a new password. */
export type Credentials = {
  account: string;
  password: string;
  /** Binds the WeChat user of the last authorisation to the account. */
  isBinding?: boolean;
};

let lastCredentials: Credentials | undefined;

/**
 * Lets the screens that report success sign in at one tap. Kept in memory only, not in the store or a route, until that
 * screen closes.
 */
export const freshCredentials = {
  keep: (credentials: Credentials): void => {
    lastCredentials = credentials;
  },
  read: (): Credentials | undefined => lastCredentials,
  forget: (): void => {
    lastCredentials = undefined;
  },
};
