import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { passwordScreen } from './askDevicePassword';
import { kestroReLogin } from './reLogin';
import { tryWith } from './tryWith';
import { demandWifi } from './whyNotOnWifi';

// On site: work with a session at the network's main device. One that has ended is renewed, once.

const renewals = new Map<string, ReturnType<typeof kestroReLogin>>();

/** Whoever needs a new session at the same time waits for the same one, and the password is asked for once. */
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

/** A read through the main device that does not tell why it failed: perhaps its session has ended. */
export const readAtMainDevice = async <T extends { success: boolean }>(
  network: NetworkRecord,
  read: () => Promise<T>,
): Promise<T> => {
  const first = network.kestroUserToken ? await read() : undefined;
  if (first?.success) return first;
  return (await renew(network)) || !first ? read() : first;
};

type Work<T> = (host: Host, sid: Sid) => Promise<T>;

/**
 * What a session at the main device is good for. `T` may be a record that tells of a failure. `mayAsk`: false for what goes on
 * by itself, which opens no dialog to ask for the password.
 */
export const atMainDevice = async <T>(network: NetworkRecord, work: Work<T>, mayAsk = true): Promise<T> => {
  const sid = network.kestroUserToken;
  const first = await tryWith(() => work(network.mainDeviceUrl, sid));
  if (!first.isOver) return first.end();
  if (network.kestroUserToken === sid && !(await renew(network, mayAsk))) return first.end();
  return work(network.mainDeviceUrl, network.kestroUserToken);
};
