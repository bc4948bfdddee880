import { I18n } from '#/core/text/I18n';
import { isShellValue } from '../shellValue';
import { endOf, type KovReply, kovConfigCall, kovConfigure, kovShow, kovStatusCall } from './kovCall';

export const kovGetHostName = async (address: string, auth: string): Promise<KovReply<string>> => {
  const reply = await kovShow(address, auth, ['show hostname']);
  return reply.lines ? { code: 0, msg: reply.msg, data: reply.lines[0]?.rsp } : endOf(reply);
};

/** `name`: one word of letters, digits, ".", "_" and "-". */
export const kovSetHostName = async (address: string, auth: string, name: string): Promise<KovReply> => {
  if (!isShellValue('hostName', name)) return { code: -1, msg: I18n.t('utils.routerNameRule') };
  return endOf(await kovConfigure(address, auth, [`hostname ${name}`]));
};

/** Sets the router's clock by the phone's. */
export const kovSetTime = (address: string, auth: string) => {
  const now = new Date();
  const clock = [now.getHours(), now.getMinutes(), now.getSeconds()].join(':');
  const time = [clock, now.getMonth() + 1, now.getDate(), now.getFullYear()].join('\u00a0');
  return kovConfigCall(address, 'setTime', { auth, time }, 8000);
};

export type NewNetwork = { networkId: string; networkName: string; parentGroupId: string | number };

export const kovSetNetworkIdInfo = (address: string, auth: string, network: NewNetwork) => {
  const { networkId: networkid, networkName: networkname, parentGroupId: parentid } = network;
  return kovConfigCall(address, 'setNetworkId', { auth, networkid, networkname, parentid }, 8000);
};

/** `data` may be the JSON text of the record. */
export const kovGetNetworkIdInfo = (
  address: string,
  auth: string,
): Promise<KovReply<{ networkId: string; networkName: string; parentId: string | number } | string>> =>
  kovStatusCall(address, 'getNetworkId', { auth }, 8000);

/** Turns on the router's cloud management. */
export const kovSetCwmp = (address: string, auth: string) => kovConfigure(address, auth, ['cwmp']);

export const kovReboot = (address: string, auth: string) => kovConfigCall(address, 'reboot', { auth }, 8000);
