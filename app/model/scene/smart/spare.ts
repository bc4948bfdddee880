import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import { type Outcome, outcomeOf, runAllSteps } from './asking';
import { saveTelevisionSteps } from './iptvWrites';
import { deleteWiredSteps, saveWiredSteps } from './wiredWrites';
import { deleteWifiSteps, saveWifiSteps } from './wirelessWrites';
import { hasRoute, readRoutes, writeRoutes } from './writeRoutes';

// Nobody uses these today. They run the steps that save or delete a business at once.

export const setSmartSceneIptv = (...form: Parameters<typeof saveTelevisionSteps>): Promise<Outcome> =>
  outcomeOf(() => runAllSteps(saveTelevisionSteps(...form)));

export const setSmartSceneLineNet = (...form: Parameters<typeof saveWiredSteps>): Promise<Outcome> =>
  outcomeOf(() => runAllSteps(saveWiredSteps(...form)));

export const deleteSmartSceneLineNet = (...form: Parameters<typeof deleteWiredSteps>): Promise<Outcome> =>
  outcomeOf(async () => {
    const steps = await deleteWiredSteps(...form);
    await runAllSteps(steps);
    return steps.length ? I18n.t('NetSceneSmart.deleteSuccess') : undefined;
  });

export const setSmartSceneWireless = (...form: Parameters<typeof saveWifiSteps>): Promise<Outcome> =>
  outcomeOf(() => runAllSteps(saveWifiSteps(...form)));
export const deleteSmartSceneWireless = (...form: Parameters<typeof deleteWifiSteps>): Promise<Outcome> =>
  outcomeOf(async () => {
    const { steps, deletesVlan } = await deleteWifiSteps(...form);
    await runAllSteps(steps);
    return deletesVlan ? I18n.t('NetSceneSmart.deleteSuccess') : undefined;
  });

/** Sets by which line each network reaches the Internet. A network without a line may use any. */
export const setPolicyRouter = (network: NetworkRecord, wantedRoutes: PolicyRouteEntry[]): Promise<Outcome> =>
  outcomeOf(async () => {
    const currentRoutes = await readRoutes(network);
    const addedRoutes = wantedRoutes.filter(
      (route) => route.wanIp && route.wanAlias && !hasRoute(currentRoutes, route),
    );
    const removedRoutes = currentRoutes.filter(
      ({ lanIp }) => !wantedRoutes.some((route) => route.lanIp === lanIp && route.wanAlias),
    );
    await writeRoutes(network, addedRoutes, removedRoutes);
    return I18n.t('common.saveConfigOk');
  });
