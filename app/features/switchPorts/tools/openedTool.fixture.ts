/*
 * Opens a switch through the simulator, reads its slots and adds them, formatted, to the page's
 * parameters as the port list that a tool starts from.
 */
import { openedSwitch } from '#/components/switch/openedSwitch.fixture';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { formateSwitchPortInfo } from '#/model/switch/panelRows';
import type { useSimulator } from '#/testing/simulator';

/** Returns the parameters with which a switch's page opens a tool. */
export const openedTool = async (
  sim: ReturnType<typeof useSimulator>,
  hostName: string,
  fromNimbo: boolean,
): Promise<SwitchScreenParams> => {
  const { params, slots } = await openedSwitch(sim, hostName, fromNimbo);
  const { item, isLoq } = params;
  // `panelOf` prefers a non-empty panel in the store, so ports left there by an earlier test would
  // hide the `portList` built here.
  store.dispatch(appActions.setPortData([]));
  const portList = (await slots()).map(({ data, ...slot }) => ({
    ...slot,
    data: formateSwitchPortInfo(data, { device: item, fromNimbo, isLoq, slotStatus: slot.status }).portArr,
  }));
  return { ...params, portList, isFep: item.productType === 'FEP' };
};
