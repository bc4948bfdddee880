import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, demand, demandDocument } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

export type Country = { name: string; shortName: string };

/** The countries that a network's radios can be in. Fails with the cloud's message. */
export const readRadioCountries = async (): Promise<Country[]> => {
  const route = Urls.nimboPath.getConfigCountryNew;
  const { data = [] } = await demand<{ data: { desc: string; code: string }[] }>({ method: 'GET', route });
  return data.map(({ desc, code }) => ({ name: desc, shortName: code }));
};

/** Where a network's radios are, and how wide their channels: in MHz or "auto", empty for a radio that isn't there. */
export type RadioPlan = Record<'countryCode' | 'bandWidthRadio1' | 'bandWidthRadio2' | 'bandWidthRadio3', string>;

const timeout = 8000;

/** Fails with the cloud's message. */
export const readRadioPlan = async (network: CloudNetwork): Promise<RadioPlan> => {
  const plan = await withTenant(network, () =>
    demand<RadioPlan>({ method: 'GET', route: Urls.nimboPath.getRadioWidth(network.nimboGroupId), timeout }),
  );
  const { countryCode = '', bandWidthRadio1 = '', bandWidthRadio2 = '', bandWidthRadio3 = '' } = plan;
  // Whoever writes one field sends the others back as they were read.
  demandDocument('countryCode' in plan || 'bandWidthRadio1' in plan ? plan : undefined);
  return { countryCode, bandWidthRadio1, bandWidthRadio2, bandWidthRadio3 };
};

/** Fails with the cloud's message. */
export const writeRadioPlan = async (network: CloudNetwork, data: RadioPlan): Promise<void> => {
  const route = Urls.nimboPath.getRadioWidth(network.nimboGroupId);
  await withTenant(network, () => demand({ method: 'PUT', route, data, timeout }));
};
