import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type RadioPlan, readRadioPlan, writeRadioPlan } from '#/services/cloud/radioCountry';

/**
 * Changes the country or the channel widths of a network's radios through the cloud. What `change` doesn't name stays.
 */
export const changeRadioPlan = async (network: NetworkRecord, change: Partial<RadioPlan>): Promise<void> => {
  const plan: DocumentAccess<RadioPlan> = {
    read: () => ensureSuccess(readRadioPlan(network)),
    write: (nextPlan) => ensureSuccess(writeRadioPlan(network, nextPlan)),
  };
  const edit = (current: RadioPlan): RadioPlan => ({
    countryCode: change.countryCode ?? current.countryCode,
    bandWidthRadio1: change.bandWidthRadio1 ?? current.bandWidthRadio1,
    bandWidthRadio2: change.bandWidthRadio2 ?? current.bandWidthRadio2,
    bandWidthRadio3: change.bandWidthRadio3 ?? current.bandWidthRadio3,
  });
  await demandWriting(network);
  await makeChange(
    () => readModifyWrite(plan, edit),
    () => isChanged(plan, edit),
  );
};
