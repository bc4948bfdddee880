/*
 * Reads through the cloud whether a gateway shares its traffic among its lines, and switches that
 * on or off, with the same read handed along as the check of the change.
 */
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { demandGateway } from '#/model/devices/gatewaySnOf';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneMllbStatus } from '#/services/cloud/smartScene';
import { getSmartSceneMllbStatus } from '#/services/cloud/smartSceneFlow';

/** Whether the gateway shares its traffic among its lines. */
export const readBalancing = async (network: NetworkRecord): Promise<{ isOn: boolean }> => {
  const { data } = await atCloud(network, () => getSmartSceneMllbStatus(demandGateway(network)));
  // Missing data counts as off, too, so `isOn` is a real boolean that `balanceLines` can compare
  // with `enable`.
  return { isOn: data === true };
};

export const balanceLines = (network: NetworkRecord, enable: boolean): Promise<void> =>
  changeAtCloud(
    network,
    () => configSmartSceneMllbStatus(demandGateway(network), { enable }, sceneProgramKeyList.mllb.key),
    async () => (await readBalancing(network)).isOn === enable,
  );
