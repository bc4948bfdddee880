import { nimboPost } from '#/services/cloud/transport';
import type { Credentials } from '../shared/freshCredentials';
import { AccountRefused, demandDone, type Reply, Unclear } from '../shared/refusals';
import type { LoginReply } from './logIn';

const TIMEOUT_MS = 10000;

export const signIn = async (credentials: Credentials): Promise<LoginReply> =>
  demandDone(await nimboPost<LoginReply>('/login/password', credentials, {}, TIMEOUT_MS, false));

/** The account of a request that got no answer, so that the cloud may have carried it out. */
let unclearAccount: string | undefined;

/**
 * Sends a request that makes the password valid, such as a registration. If no answer comes, signs in with that
 * password to find out whether the request was carried out. If the user then tries again and the cloud refuses, signs
 * in, too: the first request may have worked. Throws the refusal, or `Unclear` if the outcome remains unknown.
 */
export const sendUntilClear = async <R extends Reply>(
  credentials: Credentials,
  send: () => Promise<R>,
): Promise<R | LoginReply> => {
  const { account } = credentials;
  try {
    return demandDone(await send());
  } catch (error) {
    const isRefused = error instanceof AccountRefused && !error.reply.isUnanswered;
    if (!isRefused) unclearAccount = account;
    if (unclearAccount !== account) throw error;
    const login = await signIn(credentials).catch((signInError) => {
      // A busy cloud may still carry it out.
      throw isRefused && signInError instanceof AccountRefused ? error : new Unclear();
    });
    unclearAccount = undefined;
    return login;
  }
};
