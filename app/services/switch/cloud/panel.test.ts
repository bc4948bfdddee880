/*
 * Checks `portsList` against a simulated cloud: no port gets lost, an alarm marks just the port it
 * names, and an incomplete answer counts as a failure.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { PanelSocket, SwitchPort } from '#/services/switch/SwitchPort';
import { useSimulator } from '#/testing/simulator';
import { portsOf } from '../../../../simulator/models';
import { portsList } from './panel';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');

test.each(['FEP224-P', 'TAZ806'])('alarms and loops of a %s are shown on the ports that they name', async (model) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Core switch');
  const network = sim.world.networks.find(({ lnid }) => lnid === networkOf(sim, 'harborview0001').lnid);
  const [socket] = device?.ports ?? [];
  if (!device || !network || !socket) throw new Error('no switch');
  const { serialNumber: sn } = device;
  // The model's own fields win over those of the first socket, which only fills in the rest.
  const ports = portsOf('FEP', model).map((port) => ({ ...socket, ...port }));
  Object.assign(device, { productClass: model, ports, documents: {} });
  // The alarm is tied to the fifth port by name, which is what `toPort` compares with
  // `identityKey`.
  const identityKey = ports[4]?.name;
  network.documents.warnings = [{ id: 7, sn, identityKey, warnType: 7012, createTime: 1 }];

  const read = () => portsList(networkOf(sim, 'harborview0001'), sn, model, sn, '1');
  const { data = [], diagnosisInfo } = await read();
  // Gaps in the panel are empty objects without `port`, so they drop out before counting.
  const places = data.flatMap((slot) => slot.data.flat() as PanelSocket[]).filter((place) => 'port' in place);
  expect(places.length).toBe(ports.length);
  // `loopState` must be a real boolean here: the text "false" would be truthy and mark its port as
  // well.
  const marked = (places as SwitchPort[]).filter(({ abnormalStatus, loopState }) => abnormalStatus || loopState);
  expect(marked).toMatchObject([{ name: identityKey, abnormalStatus: 'Abnormal', loopState: false }]);
  expect(diagnosisInfo).toMatchObject([{ identityKey }]);

  // An incomplete answer doesn't mean that the switch has no ports.
  line.fault = ({ route }) => (/panel\?|\/ports\?/.test(route) ? 'half' : undefined);
  expect(await read()).toMatchObject({ success: false });
  // Both models share `line`, so the fault mustn't outlast this run.
  line.mend();
});
