import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { passwordScreen } from './askDevicePassword';
import { kestroReLogin } from './reLogin';
import { tryWith } from './tryWith';
import { demandWifi } from './whyNotOnWifi';

// On site: does work with a session at the network's main device. An expired session is renewed once.

const renewals = new Map<string, ReturnType<typeof kestroReLogin>>();

/** Gets a new session. Calls at the same time share it, so that the password is asked for once. */
const renew = async (network: NetworkRecord, mayAsk = true) => {
  await demandWifi(network);
  const key = `${network.lnid} ${mayAsk}`;
  const [title, again] = [I18n.t('createNet.needCorrectDevicePwd'), I18n.t('createNet.devicePwdRefused')];
  const screen = passwordScreen(title, undefined, again);
  const renewal =
    renewals.get(key) ?? kestroReLogin(network, 1, { stop: false }, screen, mayAsk).finally(() => renewals.delete(key));
  renewals.set(key, renewal);
  return renewal;
};

/** For reads that don't tell why they failed: the session may have expired, so it is renewed and the read repeated. */
export const readAtMainDevice = async <T extends { success: boolean }>(
  network: NetworkRecord,
  read: () => Promise<T>,
): Promise<T> => {
  const firstResult = network.kestroUserToken ? await read() : undefined;
  if (firstResult?.success) return firstResult;
  return (await renew(network)) || !firstResult ? read() : firstResult;
};

type Work<T> = (host: Host, sid: Sid) => Promise<T>;

/**
 * Does work with a session at the main device. `T` may be a record that reports a failure. `mayAsk`: false for
 * background work, which must not open a dialog to ask for the password.
 */
export const atMainDevice = async <T>(network: NetworkRecord, work: Work<T>, mayAsk = true): Promise<T> => {
  const sid = network.kestroUserToken;
  const attempt = await tryWith(() => work(network.mainDeviceUrl, sid));
  if (!attempt.isSessionOver) return attempt.finish();
  if (network.kestroUserToken === sid && !(await renew(network, mayAsk))) return attempt.finish();
  return work(network.mainDeviceUrl, network.kestroUserToken);
};
