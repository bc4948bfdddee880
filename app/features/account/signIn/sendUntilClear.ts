import { nimboPost } from '#/services/cloud/transport';
import type { Credentials } from '../shared/freshCredentials';
import { AccountRefused, demandDone, type Reply, Unclear } from '../shared/refusals';
import type { LoginReply } from './logIn';

const TIMEOUT_MS = 10000;

export const signIn = async (credentials: Credentials): Promise<LoginReply> =>
  demandDone(await nimboPost<LoginReply>('/login/password', credentials, {}, TIMEOUT_MS, false));

/**
 * Sends a request that makes the password valid, such as a registration. If no answer comes, signs in with that
 * password to find out whether the request was carried out. Throws the refusal, or `Unclear` if the outcome remains
 * unknown.
 */
export const sendUntilClear = async <R extends Reply>(
  credentials: Credentials,
  send: () => Promise<R>,
): Promise<R | LoginReply> => {
  try {
    return demandDone(await send());
  } catch (error) {
    const isRefused = error instanceof AccountRefused && !error.reply.isUnanswered;
    if (isRefused) throw error;
    return signIn(credentials).catch(() => {
      // A busy cloud may still carry it out.
      throw new Unclear();
    });
  }
};
