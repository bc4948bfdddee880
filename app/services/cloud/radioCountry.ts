import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, demand } from '#/services/cloud/cloudCall';

export type Country = { name: string; shortName: string };

/** The countries that a network's radios can be in. Fails with the cloud's message. */
export const readRadioCountries = async (): Promise<Country[]> => {
  const route = Urls.nimboPath.getConfigCountryNew;
  const { data = [] } = await demand<{ data: { desc: string; code: string }[] }>({ method: 'GET', route });
  return data.map(({ desc, code }) => ({ name: desc, shortName: code }));
};

type Radios = Record<'countryCode' | 'bandWidthRadio1' | 'bandWidthRadio2' | 'bandWidthRadio3', string>;

/** Tells a network's radios where they are, and leaves their channels as wide as they were. Fails with the cloud's message. */
export const setRadioCountry = async ({ nimboGroupId }: CloudNetwork, wanted: string): Promise<void> => {
  const route = Urls.nimboPath.getRadioWidth(nimboGroupId);
  const present = await demand<Radios>({ method: 'GET', route, timeout: 8000 });
  if (present.countryCode === wanted) return;
  const { bandWidthRadio1 = '', bandWidthRadio2 = '', bandWidthRadio3 = '' } = present;
  const data: Radios = { countryCode: wanted, bandWidthRadio1, bandWidthRadio2, bandWidthRadio3 };
  await demand({ method: 'PUT', route, data, timeout: 8000 });
};
