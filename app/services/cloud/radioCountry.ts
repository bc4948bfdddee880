import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, demand, demandDocument } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

export type Country = { name: string; shortName: string };

/** The countries that a network's radios can be in. Throws with the cloud's message if it refuses. */
export const readRadioCountries = async (): Promise<Country[]> => {
  const route = Urls.nimboPath.getConfigCountryNew;
  const { data = [] } = await demand<{ data: { desc: string; code: string }[] }>({ method: 'GET', route });
  return data.map(({ desc, code }) => ({ name: desc, shortName: code }));
};

/**
 * The country of a network's radios and the width of their channels: in MHz or "auto", empty if there is no such radio.
 */
export type RadioPlan = Record<'countryCode' | 'bandWidthRadio1' | 'bandWidthRadio2' | 'bandWidthRadio3', string>;

const timeout = 8000;

/** Throws with the cloud's message if it refuses. */
export const readRadioPlan = async (network: CloudNetwork): Promise<RadioPlan> => {
  const plan = await withTenant(network, () =>
    demand<RadioPlan>({ method: 'GET', route: Urls.nimboPath.getRadioWidth(network.nimboGroupId), timeout }),
  );
  const { countryCode = '', bandWidthRadio1 = '', bandWidthRadio2 = '', bandWidthRadio3 = '' } = plan;
  // A change of one field sends the others back as they were read, so they must be known.
  demandDocument('countryCode' in plan || 'bandWidthRadio1' in plan ? plan : undefined);
  return { countryCode, bandWidthRadio1, bandWidthRadio2, bandWidthRadio3 };
};

/** Throws with the cloud's message if it refuses. */
export const writeRadioPlan = async (network: CloudNetwork, data: RadioPlan): Promise<void> => {
  const route = Urls.nimboPath.getRadioWidth(network.nimboGroupId);
  await withTenant(network, () => demand({ method: 'PUT', route, data, timeout }));
};
