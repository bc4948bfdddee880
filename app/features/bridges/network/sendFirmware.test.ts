/*
 * Takes a firmware upgrade through the simulated site: sign in, join the Wi-Fi, open the bridges,
 * find upgrades, send them and read the versions again. Both readings use the same bridge target,
 * so the second shows what the sending has changed.
 */
import { upgradeRisk } from '#/features/upgrade';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { BridgeTarget } from '../access/BridgeAccess';
import { openBridges } from '../access/openBridges';
import { findUpgrades } from './findUpgrades';
import { isUpgraded, readVersions, sendFirmware } from './sendFirmware';

const sim = useSimulator({ site: 'bridges', speed: 300 });

test('firmware goes to the bridge that is reached, which hands it on; its own model comes last', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
  sim.world.newPhone.ssid = '@Tolvar-b6E10';
  for (const phone of sim.world.phones.values()) phone.ssid = '@Tolvar-b6E10';
  const crane = sim.world.devices.find(({ hostName }) => hostName === 'Crane');
  // Gives one bridge a different model, so that two upgrades with one bridge each are expected
  // below.
  Object.assign(crane ?? {}, { productClass: 'PYK300' });
  const network = { ...networkOf(sim, 'quarrylink0001'), kestroPassword: 'Network-2026' };
  const target = (await openBridges(network, false)) as BridgeTarget;
  const { upgradeList: upgrades } = await findUpgrades(await readVersions(target), network.lnid);
  expect(upgrades.map(({ devType, devList }) => [devType, devList.length])).toEqual([
    ['PYK50', 1],
    ['PYK300', 1],
  ]);
  const steps: number[] = [];
  await sendFirmware(target, upgrades, (percent) => steps.push(percent));
  // Progress may pause but not fall back. With two upgrades, half of the first counts as 25 and
  // half of the second as (100 + 50) / 2 = 75.
  expect(steps).toEqual([...steps].sort((a, b) => a - b));
  expect(steps.at(-1)).toBe(100);
  // Before a restart the user is warned, though the cloud knows nothing of the upgrade.
  expect(await upgradeRisk(network)).toContain('damaged');
  await sim.world.clock.wait(300000);
  const currentBridges = await readVersions(target);
  for (const { devList, target } of upgrades) {
    const current = currentBridges.filter(({ sn }) => devList.some((bridge) => bridge.sn === sn));
    // The list must hold exactly one `true`, so a bridge that is absent from the new reading fails
    // here, too.
    expect(current.map((bridge) => isUpgraded(bridge, { target }))).toEqual([true]);
  }
});
