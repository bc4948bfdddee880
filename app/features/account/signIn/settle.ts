import { nimboPost } from '#/services/cloud/transport';
import type { Credentials } from '../shared/freshCredentials';
import { AccountRefused, demandDone, type Reply, Unclear } from '../shared/refusals';
import type { LoginReply } from './logIn';

const TIMEOUT_MS = 10000;

export const signIn = async (credentials: Credentials): Promise<LoginReply> =>
  demandDone(await nimboPost<LoginReply>('/login/password', credentials, {}, TIMEOUT_MS, false));

/** The account of a request that got no answer, so that the cloud may have carried it out. */
let unsure: string | undefined;

/**
 * Sends a request that makes the password valid. If no answer comes, signs in to find out whether it was carried out, also if
 * the cloud then refuses a second attempt.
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
      // A busy cloud may still carry it out.
      throw isRefused && reason instanceof AccountRefused ? error : new Unclear();
    });
    unsure = undefined;
    return login;
  }
};
