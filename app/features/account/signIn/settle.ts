import { nimboPost } from '#/services/cloud/transport';
import type { Credentials } from '../shared/freshCredentials';
import { AccountRefused, demandDone, type Reply, Unclear } from '../shared/refusals';
import type { LoginReply } from './logIn';

const TIMEOUT = 10000;

export const signIn = async (credentials: Credentials): Promise<LoginReply> =>
  demandDone(await nimboPost<LoginReply>('/login/password', credentials, {}, TIMEOUT, false));

/** The account for which the cloud may have done what it was asked to: its answer never came. */
let unsure: string | undefined;

/**
 * Asks for something after which the password holds. When the answer is lost, signing in with it tells whether that was
 * done; so it does when the cloud then refuses a second try.
 */
export const settle = async <R extends Reply>(
  credentials: Credentials,
  ask: () => Promise<R>,
): Promise<R | LoginReply> => {
  const { account } = credentials;
  try {
    return demandDone(await ask());
  } catch (error) {
    const isRefused = error instanceof AccountRefused && !error.reply.isUnanswered;
    if (!isRefused) unsure = account;
    if (unsure !== account) throw error;
    const login = await signIn(credentials).catch((reason) => {
      // A busy cloud may still be at it.
      throw isRefused && reason instanceof AccountRefused ? error : new Unclear();
    });
    unsure = undefined;
    return login;
  }
};
