import { loqPath } from '#/core/constants/paths/loqPath';
import { I18n } from '#/core/text/I18n';
import { fetchLoqDeviceListFromKestro, type LoqDevice } from '#/services/device/deviceLists';
import { switchCodes } from '#/services/switch/SwitchPort';
import { type LoqReply, readPage, writePage } from './loqPages';

/** Checks whether the switch accepts the token. `code` 401: it refuses it. */
export const loqTestPassword = (host: string, token: string) => readPage(host, token, loqPath.login);

/** `token`: made with the present password. */
export const loqSetKestroPassword = (host: string, token: string, newPassword: string) =>
  writePage(host, token, loqPath.setPassword, { password: newPassword });

export const loqReboot = (host: string, token: string) => writePage(host, token, loqPath.reboot);

export const loqSetHostName = async (host: string, token: string, hostname: string): Promise<LoqReply> => {
  const reply = await writePage(host, token, loqPath.setHostName, { hostname });
  return reply.code === switchCodes.nameRefused ? { ...reply, msg: I18n.t('utils.devNameFormatTip') } : reply;
};

/** Loop protection. `mode` "1": it is on. */
export const getPortLoop = (host: string, token: string) => readPage<{ mode: string }>(host, token, loqPath.loop);

export const restPortLoop = (host: string, token: string, enable: 0 | 1) =>
  writePage(host, token, loqPath.setLoop, { enable });

/** The switch as the network's main device sees it now: its management address may have changed. */
export const loqGetMgrIpbyNeighbor = async (
  sid: string,
  serial: string,
): Promise<{ code: number; msg?: string; device?: LoqDevice }> => {
  const { code, loqData } = await fetchLoqDeviceListFromKestro(sid);
  const device = loqData?.find(({ serialNumber }) => serialNumber === serial);
  if (code === 0 && device) return { code, device };
  return { code: code || -1, msg: I18n.t('utils.getFail') };
};
