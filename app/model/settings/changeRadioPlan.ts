import { ensureSuccess, sayNothingSent } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type RadioPlan, readRadioPlan, writeRadioPlan } from '#/services/cloud/radioCountry';

/**
 * Changes the country or the channel widths of a network's radios through the cloud. What `change` doesn't name stays.
 */
export const changeRadioPlan = async (network: NetworkRecord, change: Partial<RadioPlan>): Promise<void> => {
  const read = () => ensureSuccess(readRadioPlan(network));
  const withChange = (plan: RadioPlan): RadioPlan => ({
    countryCode: change.countryCode ?? plan.countryCode,
    bandWidthRadio1: change.bandWidthRadio1 ?? plan.bandWidthRadio1,
    bandWidthRadio2: change.bandWidthRadio2 ?? plan.bandWidthRadio2,
    bandWidthRadio3: change.bandWidthRadio3 ?? plan.bandWidthRadio3,
  });
  await demandWriting(network);
  const currentPlan = await read().catch(sayNothingSent);
  await makeChange(
    () => ensureSuccess(writeRadioPlan(network, withChange(currentPlan))),
    async () => {
      const plan = await read();
      return CompareTwoObj(withChange(plan), plan);
    },
  );
};
