import { openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { followRestart, removeDevice, renameDevice, restartDevice } from '#/features/devDetail/common/deviceActions';
import { cutPower } from '#/features/devDetail/switch/portActions';
import { switchInUse } from '#/features/devDetail/switch/switchInUse';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, openNetwork } from './places';

const openPoint = async (sim: Sim, fromNimbo: boolean) => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  const item = network.deviceList?.find(({ productType }) => productType === 'KIV');
  if (!item) throw new Error('The hotel has no access point.');
  return { network, item, fromNimbo };
};

/** The page follows the restart, and says how it ended. */
const restart = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const target = await openPoint(sim, fromNimbo);
  return async () => {
    await restartDevice(target);
    const look = () => followRestart(target);
    const end = await poll(look, ({ isRunning }) => !isRunning, { every: 4000, tries: 200 });
    const name = 'It';
    if (end?.isIgnored) throw new Error(I18n.t('devDetail.notRestarted', { name }));
    if (end?.isLost) throw new Error(I18n.t('devDetail.notBack', { name }));
  };
};

const cutPortsPower = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  const { params, slots } = await openedSwitch(sim, name, fromNimbo);
  const port = portObjChangeToArray(await slots()).find(({ poeStatus }) => poeStatus === 'On');
  if (!port) throw new Error(`${name} feeds nobody.`);
  const device = switchInUse(params);
  return async () => {
    if (!(await isConfirmed(cutPower(device, port)))) throw new Error(I18n.t('common.notSeenYet'));
  };
};

/**
 * If the device isn't back after five minutes, the user is asked to check it. The message doesn't say that the restart
 * failed.
 */
const isAway = /has not come back/;

testEveryCut({
  'an access point restarts': { open: (sim) => restart(sim, true), harmless: isAway },
  'an access point restarts on site': { open: (sim) => restart(sim, false), harmless: isAway },
  'an access point gets another name': {
    open: async (sim) => {
      const target = await openPoint(sim, true);
      return () => renameDevice(target, 'Attic');
    },
  },
  'an access point gets another name on site': {
    open: async (sim) => {
      const target = await openPoint(sim, false);
      return () => renameDevice(target, 'Attic');
    },
  },
  'an access point is taken out of its project': {
    open: async (sim) => {
      const target = await openPoint(sim, true);
      return () => removeDevice(target);
    },
  },
  "a port's power is cut": {
    open: (sim) => cutPortsPower(sim, 'Floor 1 switch', true),
    // The power comes back by itself, so nothing shows later whether it was cut. The user is told so, and looks at the
    // port.
    harmless: /cannot be seen|^All is done/,
  },
});
