import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type RadioPlan, readRadioPlan, writeRadioPlan } from '#/services/cloud/radioCountry';

/** Changes the country or the channel widths of a network's radios through the cloud. What isn't named stays. */
export const changeRadioPlan = async (network: NetworkRecord, change: Partial<RadioPlan>): Promise<void> => {
  const plan: DocumentAccess<RadioPlan> = {
    read: () => ensureSuccess(readRadioPlan(network)),
    write: (next) => ensureSuccess(writeRadioPlan(network, next)),
  };
  const edit = (now: RadioPlan): RadioPlan => ({
    countryCode: change.countryCode ?? now.countryCode,
    bandWidthRadio1: change.bandWidthRadio1 ?? now.bandWidthRadio1,
    bandWidthRadio2: change.bandWidthRadio2 ?? now.bandWidthRadio2,
    bandWidthRadio3: change.bandWidthRadio3 ?? now.bandWidthRadio3,
  });
  await demandWriting(network);
  await makeChange(
    () => readModifyWrite(plan, edit),
    () => isChanged(plan, edit),
  );
};
