import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandDocument } from '#/services/cloud/cloudCall';
import { getGlobalMacFilterList, type MacFilter } from '#/services/cloud/macFilter';

/** Whom the home's Wi-Fi turns away: nobody in particular where only listed devices are let in. */
export const readDenied = (network: NetworkRecord): Promise<MacFilter['macList']> =>
  inGroup(network, async (groupId) => {
    const { success, msg, info } = await getGlobalMacFilterList(groupId);
    if (!success) throw new Error(msg);
    const { type, macList } = demandDocument(info);
    return type === 'allow' || !Array.isArray(macList) ? [] : macList;
  });
