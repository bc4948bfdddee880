import { plainModel } from '#/core/productTypes';
import { kvStorage } from '#/core/storage/kvStorage';
import { getSwtichAbility } from '#/services/switch/cloud/layer3';
import type { RouteAbility } from '#/services/switch/SwitchPort';

const KEY = 'routeAbilities';

type Abilities = Record<string, RouteAbility | undefined>;

/** Models that the cloud was asked about since the application started: new firmware may support more. */
const askedModels = new Set<string>();

const readInCloud = async (model: string): Promise<RouteAbility> => {
  askedModels.add(model);
  const ability = await getSwtichAbility(model);
  // A failed question looks like a model that can do nothing.
  if (ability.isSupport) {
    await kvStorage.update<Abilities>(KEY, (abilities = {}) => ({ ...abilities, [model]: ability }));
  }
  return ability;
};

/**
 * Returns what a model can do on layer 3. Uses what the phone has stored, if anything: that is quick, and needs no
 * Internet.
 */
export const routeAbilityOf = async (productClass: string): Promise<RouteAbility> => {
  const model = plainModel(productClass);
  const storedAbility = (await kvStorage.readData<Abilities>(KEY).catch((): Abilities => ({})))[model];
  if (!storedAbility) return readInCloud(model);
  if (!askedModels.has(model)) void readInCloud(model).catch(() => {});
  return storedAbility;
};
