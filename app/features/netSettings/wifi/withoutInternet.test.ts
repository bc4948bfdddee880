/*
 * Drives the Wi-Fi save and the cloud-settings check against a simulator while the line to it
 * answers late, stays silent or refuses. Both tests share one simulator and one line: a test puts
 * a fault in `line.fault`, makes its call under shortened timeouts, and calls `line.mend()` before
 * steps that need a working line. The tests then look at what the call threw, at what was noted on
 * the network and at the list of open overlays.
 */
import { waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { hasCloudSettings, learnMasters } from '#/model/devices/getMasterInfo';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import * as sharing from '#/model/share/isShared';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../../simulator/air';
import type { Device, Lan } from '../../../../simulator/world';
import { readWifi } from './changeWifis';
import { type SsidDraft, saveSsid } from './saveSsid';
import { formOf, newForm } from './ssidForm';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('a slow cloud is not waited for, and its late answer counts the next time', async () => {
  // The spread makes a copy, so the changed fields stay off the record that `onSite` returned.
  // With `mastersInCloud` undefined, nothing is known about the cloud yet and the check has to
  // ask.
  const network = { ...(await onSite(sim, 'harborview0001')), mainProductType: 'WIM', mastersInCloud: undefined };
  const device = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
  device.productType = 'WIM';
  // Half a second is longer than the shortened timeouts, so the call below rejects. Its request
  // still runs on, and the late answer fills `mastersInCloud`.
  line.fault = () => () => new Promise((resolve) => setTimeout(resolve, 500));
  await withShortTimeouts(() => expect(hasCloudSettings(network, false)).rejects.toThrow());
  await waitFor(() => expect(network.mastersInCloud).toBeDefined(), { timeout: 10000 });
  // No new answer can arrive now, so `true` has to come from what the late one left on `network`.
  line.fault = () => 'silent';
  expect(await withShortTimeouts(() => hasCloudSettings(network, false))).toBe(true);
  line.mend();
  device.productType = 'VUX';
});

test('a Wi-Fi that is saved on site counts as saved if the cloud is silent, but not if it refuses', async () => {
  const network = await onSite(sim, 'harborview0001');
  await learnMasters(network);
  const save = (ssidName: string, draft: SsidDraft, fault: Fault, vlanId = '1') => {
    // Silence hits every route. A refusal hits just the routes with "masters" or "switch" in them;
    // the others get `undefined`, which is no fault, so the Wi-Fi itself can still be saved.
    line.fault = ({ route }) => (fault === 'silent' || !/masters|switch/.test(route) ? fault : undefined);
    return withShortTimeouts(() =>
      saveSsid(network, false, draft, { ...newForm(), ...draft.before, ssidName, password: 'welcome-2026', vlanId }),
    );
  };
  await save('Bar', { earlierTries: [] }, 'silent');
  expect(overlays.list()).toEqual([]);

  line.mend();
  await learnMasters(network);
  // Both tries get this same object, so the second can build on what the first noted in it.
  const draft: SsidDraft = { earlierTries: [] };
  await expect(save('Pool', draft, { code: 9, msg: 'busy' })).rejects.toThrow(/is saved, but/);
  await save('Pool', draft, 'silent');
  const ssidList = await readWifi(network, false);
  expect(ssidList.map(({ ssidName }) => ssidName)).toEqual(expect.arrayContaining(['Bar', 'Pool']));

  // In another VLAN it may lose its limits: the user has to know, and can save again.
  line.mend();
  const ssid = ssidList.find(({ ssidName }) => ssidName === 'Bar') as Ssid;
  // `before` fills the form with the Wi-Fi as it was read, and `save` then lays VLAN 77 over it,
  // so the VLAN is what changes.
  const movedDraft: SsidDraft = { ssid, before: formOf(ssid), earlierTries: [] };
  await expect(save('Bar', movedDraft, { code: 9, msg: 'busy' }, '77')).rejects.toThrow(/is saved, but.*busy/);
  expect(overlays.list()).toEqual([]);

  // Who may only look at the project can't save it any better.
  const isAllowed = jest.spyOn(sharing, 'mayWrite').mockReturnValue(false);
  // The refusal is of the same kind as before, but now the save resolves and the user is told in
  // an overlay: the list goes from none to one.
  await save('Bar', movedDraft, { code: 9, msg: 'read only' }, '77');
  expect(overlays.list()).toHaveLength(1);
  isAllowed.mockRestore();
});
