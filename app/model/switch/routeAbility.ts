import { plainModel } from '#/core/productTypes';
import { kvStorage } from '#/core/storage/kvStorage';
import { getSwtichAbility } from '#/services/switch/cloud/layer3';
import type { RouteAbility } from '#/services/switch/SwitchPort';

const KEY = 'routeAbilities';

type Abilities = Record<string, RouteAbility | undefined>;

/** What a model can do on layer 3. The cloud is asked once: the next time there may be no Internet. */
export const routeAbilityOf = async (productClass: string): Promise<RouteAbility> => {
  const model = plainModel(productClass);
  const known = await kvStorage.readData<Abilities>(KEY).catch((): Abilities => ({}));
  if (known[model]) return known[model];
  const ability = await getSwtichAbility(model);
  // A failed question looks like a model that can do nothing.
  if (ability.isSupport) await kvStorage.update<Abilities>(KEY, (all = {}) => ({ ...all, [model]: ability }));
  return ability;
};
