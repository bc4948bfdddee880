import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { demand, write } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneMllbStatus } from '#/services/cloud/smartScene';
import { getSmartSceneMllbStatus } from '#/services/cloud/smartSceneFlow';
import { gatewaySn } from './internetLines';

/** Whether the gateway shares its traffic among its lines. */
export const readBalancing = async (network: NetworkRecord): Promise<{ isOn: boolean }> => {
  const { data } = await demand(network, () => getSmartSceneMllbStatus(gatewaySn(network)));
  return { isOn: data === true };
};

export const balanceLines = (network: NetworkRecord, enable: boolean): Promise<void> =>
  write(
    network,
    () => configSmartSceneMllbStatus(gatewaySn(network), { enable }, sceneProgramKeyList.mllb.key),
    async () => (await readBalancing(network)).isOn === enable,
  );
