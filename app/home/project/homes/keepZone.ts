import { queryClient } from '#/core/useRead';
import { askByRelay } from '#/model/cloud/relay';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { aclKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeKey } from './useHomeState';

const LINE = 'ac_config get -m timezone';
const WAIT = 15000;

/** Keeps the time zone that the home's router was given: all that holds at certain hours goes by its clock. */
export const keepZone = async (home: NetworkRecord): Promise<{ zone?: string }> => {
  const [answer] = await askByRelay(home, home.mainDeviceSn ?? '', [LINE], WAIT);
  const { networkId, zonename } = answer?.rsp ?? {};
  if (zonename && networkId === home.lnid && zonename !== home.timezone) {
    await keepOnRecord(home, { timezone: zonename }, true);
    // Who is offline by his times was worked out with the other one.
    for (const queryKey of [aclKey(home), homeKey(home, 'clients')]) void queryClient.invalidateQueries({ queryKey });
  }
  return { zone: home.timezone };
};
