import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { networkOf, onSite } from '#/model/signIn.fixture';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { isruningPortAll, triggerSwitch } from '#/services/switch/cloud/ports';
import { loqToken } from '#/services/switch/loq/loqDigest';
import type { useSimulator } from '#/testing/simulator';

const PASSWORD = 'Network-2026';

type Simulator = ReturnType<typeof useSimulator>;

export const deviceNamed = ({ world }: Simulator, hostName: string) =>
  world.devices.find((device) => device.hostName === hostName) as Simulator['world']['devices'][number];

/** Returns a switch with the parameters that its page passes to tools. `slots` reads its current ports. */
export const openedSwitch = async (sim: Simulator, hostName: string, fromNimbo: boolean) => {
  const device = deviceNamed(sim, hostName);
  const { serialNumber, ip, productType, productClass, software: softwareVersion, networkId = '' } = device;
  const isLoq = productType === 'LOQ';
  // Through the cloud, no login at the device is needed.
  const logIn = () => (fromNimbo ? '' : deviceAt(ip).open(PASSWORD));
  const kestroUserToken = isLoq ? loqToken({ serialNumber, softwareVersion }, PASSWORD) : await logIn();
  const typeFields = { productType, product: productType, productClass, deviceType: productClass };
  const item = {
    ...typeFields,
    serialNumber,
    ip,
    softwareVersion,
    kestroUserToken,
    devMode: 'SWITCH',
    onlineStatus: 'ON',
  };
  const network = fromNimbo ? networkOf(sim, networkId) : await onSite(sim, networkId);
  const slots = async () => {
    if (fromNimbo) {
      // The cloud first has to read the ports from the switch.
      await triggerSwitch(serialNumber);
      for (let pause = 20; (await isruningPortAll(serialNumber)).data; pause *= 2) {
        await new Promise((resolve) => setTimeout(resolve, pause));
      }
    }
    const panel = await getPortMsgCommon(network, fromNimbo, [], item);
    store.dispatch(appActions.setAggregatePortData(panel.aggregatePortData));
    if (fromNimbo || !isLoq) return panel.forMatterPortData;
    return (await getLoqPortInfoList(ip, kestroUserToken, productClass)).data ?? [];
  };
  return { device, params: { network, item, fromNimbo, isLoq }, slots };
};
