import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';

type Device = ReturnType<typeof useSimulator>['world']['devices'][number];

/** The password of most simulated bridges. */
export const PASSWORD = 'Network-2026';

export const moduleOf = ({ data }: Pick<SentRequest, 'data'>) =>
  (data.params as { module?: string } | undefined)?.module;

export const isWrite = (request: SentRequest, method: string, module: string) =>
  request.data.method === method && moduleOf(request) === module;

export const stored = (lnid: string) =>
  networkStore.queryNetwork({ filter: (network) => network.lnid === lnid })[0] as NetworkRecord;

/**
 * Prepares tests with simulated wireless bridges and a signed-in user. Returns the simulator, the connection between
 * his phone and the bridges (`line`), which can fail, and functions that find a bridge, move the phone to a Wi-Fi, and
 * lose an answer.
 */
export const useBridgeWorld = () => {
  const sim = useSimulator({ site: 'bridges', speed: 20 });
  const line = useFaultyLine(sim, '/lan');
  const quiet = () => {
    for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  };
  beforeAll(async () => {
    quiet();
    await signIn();
  });
  beforeEach(() => {
    jest.restoreAllMocks();
    quiet();
    line.mend();
  });
  return {
    sim,
    line,
    named: (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device,
    /** Moves the phone to this Wi-Fi, or off all Wi-Fis if the name is empty. */
    join: (ssid: string, password = '') => {
      sim.world.newPhone.ssid = ssid;
      for (const phone of sim.world.phones.values()) {
        if (ssid) joinWifi(sim.world, phone, ssid, password);
        else phone.ssid = '';
      }
      return ssid;
    },
    /** Loses one answer, after the bridge has carried out the command. */
    loseAnswer: (method: string, module: string, isReady = () => true) => {
      const lost: string[] = [];
      line.fault = (request) => {
        if (lost.length || !isReady() || !isWrite(request, method, module)) return undefined;
        lost.push(module);
        return 'lost';
      };
      return lost;
    },
  };
};
