import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { noteWrite, type ReadList, readToReplace, readToShow } from '#/model/cloud/omittedLists';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getScanWifi, type PosterEntry, setScanWifi } from '#/services/cloud/posters';

const listNameOf = ({ nimboGroupId }: NetworkRecord) => `posters ${nimboGroupId}`;

/** Returns which Wi-Fis have a poster. Some of them may be gone by now. */
export const readPosterEntries = async (
  network: NetworkRecord,
  readList: ReadList = readToShow,
): Promise<PosterEntry[]> => {
  const ask = () => atCloud(network, () => getScanWifi(network));
  const { data } = await readList(listNameOf(network), ask, (answer) => answer.data?.paramsReq);
  return data ? demandList(data.paramsReq) : [];
};

const textOf = (entries: PosterEntry[]) =>
  JSON.stringify(entries.map(({ wlanId, confTemplate }) => [`${wlanId}`, confTemplate]));

const isSame = (entries: PosterEntry[], otherEntries: PosterEntry[]) => textOf(entries) === textOf(otherEntries);

/** Changes the list, which the cloud takes only as a whole. */
export const changePosterEntries = (network: NetworkRecord, edit: (entries: PosterEntry[]) => PosterEntry[]) => {
  const read = () => readPosterEntries(network, readToReplace);
  const write = (paramsReq: PosterEntry[]) => {
    noteWrite(listNameOf(network), paramsReq);
    return changeAtCloud(
      network,
      () => setScanWifi(network, { qrcodeEnable: paramsReq.length > 0, paramsReq }),
      async () => isSame(await read(), paramsReq),
    );
  };
  return readModifyWrite({ read, write, isSame }, edit);
};
