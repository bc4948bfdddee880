import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { tryLater } from '#/core/text/tryLater';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import type { DeviceData } from '../deviceCommand';
import { type KovReply, kovConfigure, kovShow } from './kovCall';

// Nobody uses these today.

/** Returns the text between the first two colons, or undefined without a colon. */
const afterColon = (rsp: string | undefined) => rsp?.split(':')[1]?.trim();

/** Makes the leases of the pool for access points or clients short, and gives them a public DNS server. */
export const kovSetDhcpLease = (address: string, auth: string, model: string) =>
  kovConfigure(address, auth, [
    `ip dhcp pool ${model.includes('-P') ? 'ap_dhcp_pool' : 'pool_Gi0/0'}`,
    'lease 0 8 0',
    `dns-server ${Constant.publicDns()}`,
    '',
  ]);

/** Whether the router's quick set-up has been completed. */
export const kovIsConfigured = async (address: string, auth: string): Promise<boolean> => {
  const { lines } = await kovShow(address, auth, ['show web quick-set']);
  return afterColon(lines?.[0]?.rsp) === '1';
};

/** Whether the router is connected to its cloud, and if not, which address it tries. 0 if that can't be read. */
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

/** Makes the router report to the cloud every half minute, unless it has the usual interval of three minutes. */
export const kovSetCwmpInterVal = async (address: string, auth: string): Promise<KovReply | undefined> => {
  const { lines } = await kovShow(address, auth, ['show cwmp configuration | include inform interval ']);
  const seconds = Number.parseInt(afterColon(lines?.[0]?.rsp)?.replace('s', '') ?? '', 10);
  return seconds === 180 ? undefined : kovConfigure(address, auth, ['cwmp', 'cpe inform interval 31']);
};

/** The sub-interfaces of a LAN port. */
export const kovCloudIsGetSubIntfInfo = cloudCall(
  (sn: string, alias: string): CloudRequest<{ data?: DeviceData[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.getKovsubIntfInfo(sn, alias),
    failure: { code: -1, msg: tryLater() },
  }),
);
