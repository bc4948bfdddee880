import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { networkOf, onSite } from '#/model/signIn.fixture';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { formateSwitchPortInfo } from '#/model/switch/panelRows';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { loqToken } from '#/services/switch/loq/loqDigest';
import type { useSimulator } from '#/testing/simulator';

const PASSWORD = 'Network-2026';

type Simulator = ReturnType<typeof useSimulator>;

export const deviceNamed = ({ world }: Simulator, hostName: string) =>
  world.devices.find((device) => device.hostName === hostName) as Simulator['world']['devices'][number];

/** What the switch's page opens a tool with. */
export const openedTool = async (sim: Simulator, hostName: string, fromNimbo: boolean): Promise<SwitchScreenParams> => {
  const { serialNumber, ip, productType, productClass, software, networkId = '' } = deviceNamed(sim, hostName);
  const isLoq = productType === 'LOQ';
  const item = {
    serialNumber,
    ip,
    productType,
    product: productType,
    productClass,
    deviceType: productClass,
    softwareVersion: software,
    devMode: 'SWITCH',
    onlineStatus: 'ON',
    kestroUserToken: isLoq
      ? loqToken({ serialNumber, softwareVersion: software }, PASSWORD)
      : await deviceAt(ip).open(PASSWORD),
  };
  const lnid = sim.world.networks.find((one) => one.lnid === networkId)?.lnid ?? '';
  const network = fromNimbo ? networkOf(sim, lnid) : await onSite(sim, lnid);
  const read = await getPortMsgCommon(network, fromNimbo, [], item);
  store.dispatch(appActions.setPortData([]));
  store.dispatch({ type: 'switch/setAggregatePortData', payload: read.aggregatePortData });
  const slots =
    isLoq && !fromNimbo
      ? ((await getLoqPortInfoList(ip, item.kestroUserToken, productClass)).data ?? [])
      : read.forMatterPortData;
  const portList = slots.map(({ data, ...slot }) => ({
    ...slot,
    data: formateSwitchPortInfo(data, { device: item, fromNimbo, isLoq, slotStatus: slot.status }).portArr,
  }));
  return { network, item, portList, fromNimbo, isLoq, isFep: productType === 'FEP' };
};
