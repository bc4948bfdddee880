import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getScanWifi, type PosterEntry, setScanWifi } from '#/services/cloud/posters';

/** Returns which Wi-Fis have a poster. Some of them may be gone by now. */
export const readPosterEntries = async (network: NetworkRecord): Promise<PosterEntry[]> => {
  const { data } = await atCloud(network, () => getScanWifi(network));
  return data ? demandList(data.paramsReq) : [];
};

const textOf = (entries: PosterEntry[]) =>
  JSON.stringify(entries.map(({ wlanId, confTemplate }) => [`${wlanId}`, confTemplate]));

const isSame = (entries: PosterEntry[], otherEntries: PosterEntry[]) => textOf(entries) === textOf(otherEntries);

/** Changes the list, which the cloud takes only as a whole. */
export const changePosterEntries = (network: NetworkRecord, edit: (entries: PosterEntry[]) => PosterEntry[]) => {
  const read = () => readPosterEntries(network);
  const write = (paramsReq: PosterEntry[]) =>
    changeAtCloud(
      network,
      () => setScanWifi(network, { qrcodeEnable: paramsReq.length > 0, paramsReq }),
      async () => isSame(await read(), paramsReq),
    );
  return readModifyWrite({ read, write, isSame }, edit);
};
