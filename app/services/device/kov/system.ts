import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { isShellValue } from '../shellValue';
import { endOf, type KovReply, kovConfigCall, kovConfigure, kovShow, kovStatusCall } from './kovCall';

/** What stands between the first colon and the second; undefined without a colon. */
const afterColon = (rsp: string | undefined) => rsp?.split(':')[1]?.trim();

export const kovGetHostName = async (address: string, auth: string): Promise<KovReply<string>> => {
  const reply = await kovShow(address, auth, ['show hostname']);
  return reply.lines ? { code: 0, msg: reply.msg, data: reply.lines[0]?.rsp } : endOf(reply);
};

/** One word of letters, digits and few signs. */
export const kovSetHostName = async (address: string, auth: string, name: string): Promise<KovReply> => {
  if (!isShellValue('hostName', name)) return { code: -1, msg: I18n.t('utils.routerNameRule') };
  return endOf(await kovConfigure(address, auth, [`hostname ${name}`]));
};

/** Makes the leases of the pool for access points or clients short, and gives them a public DNS server. */
export const kovSetDhcpLease = (address: string, auth: string, model: string) =>
  kovConfigure(address, auth, [
    `ip dhcp pool ${model.includes('-P') ? 'ap_dhcp_pool' : 'pool_Gi0/0'}`,
    'lease 0 8 0',
    `dns-server ${Constant.publicDns()}`,
    '',
  ]);

/** Sets the router's clock by the phone's. */
export const kovSetTime = (address: string, auth: string) => {
  const now = new Date();
  const clock = [now.getHours(), now.getMinutes(), now.getSeconds()].join(':');
  const time = [clock, now.getMonth() + 1, now.getDate(), now.getFullYear()].join('\u00a0');
  return kovConfigCall(address, 'setTime', { auth, time }, 8000);
};

type NewNetwork = { networkId: string; networkName: string; parentGroupId: string | number };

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

/** Whether somebody has gone through the router's quick set-up. */
export const kovIsConfigured = async (address: string, auth: string): Promise<boolean> => {
  const { lines } = await kovShow(address, auth, ['show web quick-set']);
  return afterColon(lines?.[0]?.rsp) === '1';
};

/** Whether the router reports to its cloud, else to which address it tries; 0 when that can't be read. */
export const kovGetCwmpStatus = async (
  address: string,
  auth: string,
): Promise<{ connect: boolean; acsUrl: string } | 0> => {
  const { lines } = await kovShow(address, auth, [
    'show cwmp status | include  Last success session time ',
    'show cwmp configuration | include ACS URL',
  ]);
  if (!lines || lines.length < 2) return 0;
  const [session = '', server = ''] = lines.map(({ rsp }) => rsp);
  const start = server.indexOf('http');
  if (afterColon(session) !== '' || start < 0) return { connect: true, acsUrl: '' };
  return { connect: false, acsUrl: server.slice(start).replace('/rcn/acs', '/service/acs') };
};

/** Has the router report to the cloud every half minute, unless it keeps the usual three minutes. */
export const kovSetCwmpInterVal = async (address: string, auth: string): Promise<KovReply | undefined> => {
  const { lines } = await kovShow(address, auth, ['show cwmp configuration | include inform interval ']);
  const seconds = Number.parseInt(afterColon(lines?.[0]?.rsp)?.replace('s', '') ?? '', 10);
  return seconds === 180 ? undefined : kovConfigure(address, auth, ['cwmp', 'cpe inform interval 31']);
};

/** Turns on the router's cloud management. */
export const kovSetCwmp = (address: string, auth: string) => kovConfigure(address, auth, ['cwmp']);

export const kovReboot = (address: string, auth: string) => kovConfigCall(address, 'reboot', { auth }, 8000);
