import { Urls } from '#/core/constants/Urls';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { nimboPost } from '#/services/cloud/transport';
import { inGroup } from './inGroup';

/** The clients of one SSID. */
type SsidClients = { ssid: string; list: Record<string, unknown>[] };

type Users =
  | { success: true; wirelessUserList: SsidClients[]; msg?: undefined }
  | { success: false; msg: string; wirelessUserList?: undefined };

/** Who is on the network's Wi-Fi. Never fails. */
export const getNetworkUser = async (network: NetworkRecord): Promise<Users> => {
  try {
    return await inGroup(network, async (groupId): Promise<Users> => {
      const request = { method: 'GET', route: Urls.nimboPath.getNetusers(groupId) };
      const { code, msg = '', wirelessUserList } = await nimboPost(Urls.nimboPath.proxy, request, {}, 30000, false);
      return code === 0 ? { success: true, wirelessUserList: wirelessUserList ?? [] } : { success: false, msg };
    });
  } catch (error) {
    return { success: false, msg: failed(error).msg };
  }
};
