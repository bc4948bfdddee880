import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import type { WanLanConfig } from '#/services/device/wanLan';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf, readDeviceConfigs, writeDeviceConfig } from './deviceConfig';

jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 20)),
}));

const sim = useSimulator();
const line = useFaultyLine(sim);
const refusedLine = {
  command: 'dev_config set -m flowctrl',
  response: '{"code":1}',
  rsp: { code: 1, msg: 'bad port' },
};
const LNID = 'harborview0001';
const find = (type: string) =>
  sim.world.devices.find((device) => device.networkId === LNID && device.productType === type);
let records: Record<'cloud' | 'site', NetworkRecord>;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await withTenant({}, async () => {});
  const mainDeviceSn = find('VUX')?.serialNumber;
  records = {
    cloud: { ...networkOf(sim, LNID), mainDeviceSn },
    site: { ...(await onSite(sim, LNID)), mainDeviceSn },
  };
});

test.each(['cloud', 'site'] as const)(
  '%s: a change is laid over what the device holds at that moment',
  async (road) => {
    const gateway = find('VUX');
    const [network, fromNimbo] = [records[road], road === 'cloud'];
    const { flowctrl: before } = await readDeviceConfigs(network, fromNimbo, ['flowctrl']);
    // Another user changes the document while the form is open.
    gateway?.documents.flowctrl && Object.assign(gateway.documents.flowctrl, { list: [{ ifname: "br-wan'x" }] });
    const edit = (document: typeof before) => void Object.assign(document, { tcSwitch: 'on' });
    expect(await writeDeviceConfig(network, fromNimbo, { flowctrl: edit })).toEqual({ isUnanswered: false });
    const current = await readDeviceConfigs(network, fromNimbo, ['flowctrl', 'wireless', 'wantag']);
    const { configTime: configId } = current.flowctrl;
    expect(current.flowctrl).toMatchObject({ tcSwitch: 'on', list: [{ ifname: "br-wan'x" }], configId });
    expect(current.wireless.ssidList).toHaveLength(2);
    expect(current.wantag).toBe(true);
  },
);

test.each([
  ['the relay', { code: 7, msg: 'Too many commands' }, 'Too many commands'],
  ['the gateway', { code: 0, webCliEchoList: [{ status: 'FINISH', cliResponseList: [refusedLine] }] }, 'bad port'],
])('a change that %s refuses is sent once, and its reason is told', async (_, answer, reason) => {
  line.mend();
  const isWrite = ({ data }: SentRequest) => /set -m/.test(`${data.commands}`);
  line.fault = (request) => (isWrite(request) ? answer : undefined);
  const flowctrl = (document: object) => void Object.assign(document, { tcSwitch: reason });
  await expect(writeDeviceConfig(records.cloud, true, { flowctrl })).rejects.toThrow(reason);
  expect(line.requests.filter(isWrite)).toHaveLength(1);
  line.mend();
});

test('on site the record learns the ports that were written', async () => {
  const { site } = records;
  const network = ({ lan }: WanLanConfig) => void Object.assign(lan?.[0] ?? {}, { leasetime: '60' });
  expect(await writeDeviceConfig(site, false, { network })).toEqual({ isUnanswered: false });
  expect(site.lanInfo).toMatchObject({ leasetime: '60' });
});

test.each(['cloud', 'site'] as const)(
  '%s: a document without ports counts as unread, and is not written over',
  async (road) => {
    const { documents = {} } = find('VUX') ?? {};
    const { network: whole } = documents;
    documents.network = { version: '1.0.0' };
    const network = (ports: WanLanConfig) => void Object.assign(ports, { wanNum: '2' });
    await expect(writeDeviceConfig(records[road], road === 'cloud', { network })).rejects.toThrow();
    expect(documents.network).toEqual({ version: '1.0.0' });
    documents.network = whole;
  },
);

test('a gateway beside the main device is asked itself, and one that does not answer is a failure', async () => {
  const { cloud } = records;
  const point = find('KIV');
  const gwLayerDevices = [{ serialNumber: point?.serialNumber }] as NetworkRecord['gwLayerDevices'];
  const otherNetwork = { ...cloud, gwLayerDevices };
  const address = async (...more: [ReturnType<typeof mainDeviceOf>?]) =>
    (await readDeviceConfigs(otherNetwork, true, ['network'], ...more)).network.lan?.[0]?.ipaddr;
  expect([await address(), await address(mainDeviceOf(otherNetwork))]).toEqual([point?.ip, find('VUX')?.ip]);
  if (point) point.status = 'OFF';
  await expect(address()).rejects.toThrow(/./);
  await expect(writeDeviceConfig(otherNetwork, true, { network: () => {} })).rejects.toThrow(/./);
});
