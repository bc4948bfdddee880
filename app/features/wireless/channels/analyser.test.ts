/*
 * Runs the channel analysis, the scan and the saving against a simulated network whose connection
 * can be made to fail. The first three tests cover rights on a shared network, a scan whose
 * outcome is refused, unsent or unknown, and saves that follow one another. The last one needs no
 * network and checks the arithmetic that compares two measurements.
 */
import { I18n } from '#/core/text/I18n';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { fastAutoScan, getRatioInfo } from './analyser';
import { beginScan, scanOf } from './channelScan';
import { buildOptimizeResult, parseRatioDetail } from './ratio';
import { saveChannels } from './saveChannels';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);

// The same call is made three times under different conditions: with the share's first rights,
// with rights to read only, and with a failing request for the rights. In the last case the
// server's own message has to come through, not the one about missing permission.
test('radios are read and optimised in a network that another user shares', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const shared = networkOf(sim, 'oldtowncafe001');
  expect(await getRatioInfo(shared, true)).toMatchObject({ success: true, list: [{}] });
  const mainDeviceSn = sim.world.devices.find(({ networkId }) => networkId === shared.lnid)?.serialNumber;
  const knownNetwork: NetworkRecord = { ...shared, mainDeviceSn, isShared: true, syncNimboStatus: 'SYNCOK' };
  expect(await fastAutoScan(knownNetwork)).toEqual({ success: true, msg: '' });
  for (const share of sim.world.networks.flatMap(({ shares }) => shares)) share.privilege = 'READ';
  expect(await fastAutoScan(knownNetwork)).toEqual({ success: false, msg: I18n.t('common.noPrermission') });
  // The cloud relays such commands without checking the user's rights.
  line.fault = ({ route }) => (route.includes('/privilege/') ? { code: 5001, msg: 'Try later' } : undefined);
  expect(await fastAutoScan(knownNetwork)).toEqual({ success: false, msg: 'Try later' });
  line.mend();
});

test('a scan for channels is followed unless it was refused or never sent', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  const network = { ...hotel, mainDeviceSn: sim.world.lans[0]?.mainSn };
  const answer = (fault: Fault) => {
    // Only the requests that carry the scan command get the fault; others pass as usual.
    line.fault = ({ route }) => (route.includes('web_cli_echo') ? fault : undefined);
  };
  answer({ code: 5, msg: 'Busy' });
  await expect(beginScan(network, [])).rejects.toThrow('Busy');
  // From here on every request is cut, not just the scan command.
  line.fault = () => 'cut';
  // Has the next request switch to its tenant again: that fails before the command is sent.
  await withTenant({ tenantId: 1 }, async () => {}).catch(() => {});
  await expect(beginScan(network, [])).rejects.toThrow(I18n.t('common.noAccess'));
  // Neither failure above may leave a scan behind, since in both cases none was started.
  expect(scanOf(network)).toBeUndefined();
  answer('lost');
  await beginScan(network, []);
  // When the answer is lost the command may still have arrived, so `beginScan` doesn't throw and
  // the scan is kept, marked as unsure.
  expect(scanOf(network)).toMatchObject({ isSure: false });
  line.mend();
});

test('choosing channels by hand keeps another user’s changes', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  const [ownPoint, colleaguesPoint] = (await getRatioInfo(hotel, true)).list ?? [];
  const [sn = '', colleaguesSn = ''] = [ownPoint?.serialNumber, colleaguesPoint?.serialNumber];
  await saveChannels(hotel, { [colleaguesSn]: { channel2g: '11', channel5g: '161' }, [sn]: { channel5g: '149' } });
  // Names just one band of one access point. The 149 from the first save must survive beside the
  // new 1, and the other access point must keep '11,161'.
  await saveChannels(hotel, { [sn]: { channel2g: '1' } });
  const { list = [] } = await getRatioInfo(hotel, true);
  const channels = new Map(list.map(({ serialNumber, channel }) => [serialNumber, channel]));
  expect([channels.get(sn), channels.get(colleaguesSn)]).toEqual(['1,149', '11,161']);
});

test('a radio without a figure is not compared', () => {
  const read = (low?: number, high?: number) =>
    parseRatioDetail([
      { serialNumber: '1', channel0: '6', channel1: '36', radio0Unavailable: low, radio1Unavailable: high },
    ]).list;
  // The first measurement has both figures. In the second, 255 on one radio and a missing figure
  // on the other must have the same effect: no rate, and no part in the counts.
  expect(buildOptimizeResult(read(70, 60), read(255))).toMatchObject({
    optimizeList: [{ hasChange: false, disturbReduceRate2g: undefined, disturbReduceRate5g: undefined }],
    ...{ channel2gBetterNum: 0, channel5gBetterNum: 0, changeChannel2gNum: 0, channel5gTotalNum: 0 },
  });
  // The rate is the earlier figure minus the later one: 60 - 20 = 40 counts as better, 20 - 30 =
  // -10 as worse.
  expect(buildOptimizeResult(read(60, 20), read(20, 30))).toMatchObject({
    optimizeList: [{ has5gChange: true, disturbReduceRate2g: 40, disturbReduceRate5g: -10 }],
    ...{ channel2gBetterNum: 1, channel5gWorseNum: 1, changeChannel2gNum: 1, changeChannel5gNum: 0 },
  });
});
