/*
 * Saves radio widths against the simulator, at the main device and through the cloud, and looks at
 * the radio list that results. The list is altered between reading and saving, so a save that
 * wrote back what was read earlier would show. A second test breaks the reading and expects that
 * nothing is written.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../../simulator/air';
import type { Lan } from '../../../../simulator/world';
import { readRadioState, saveRadioState } from './radioWidths';

const sim = useSimulator();
const line = useFaultyLine(sim);

test.each([
  ['on site, also once the session has ended', false],
  ['through the cloud', true],
])('%s, a save changes only what the user changed', async (_, fromNimbo) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const hotel = await onSite(sim, 'harborview0001');
  const lan = sim.world.lans[0] as Lan;
  const radios = lan.documents.wireless.radioList;
  Object.assign(radios[0], { bandWidth: '40' });
  Object.assign(radios[1], { bandWidth: '80', enable: 'true' });
  expect((await readRadioState(hotel, fromNimbo)).widths).toEqual(['40', '80', '']);

  // After the read, radio 1 goes from 80 to 40 and is switched off. The save names radio 0 alone,
  // so both values must survive.
  Object.assign(radios[1], { bandWidth: '40', enable: 'false' });
  mainDeviceOf(sim.world, lan)?.sessions.clear();
  await saveRadioState(hotel, fromNimbo, { widths: { 0: '20' } });
  expect(lan.documents.wireless.radioList).toMatchObject([{ bandWidth: '20' }, { bandWidth: '40', enable: 'false' }]);
  // A country without widths reaches both radios and leaves 20 and 40 alone.
  await saveRadioState(hotel, fromNimbo, { countryCode: 'DE', widths: {} });
  expect(lan.documents.wireless.radioList).toMatchObject([
    { bandWidth: '20', country: 'DE' },
    { bandWidth: '40', country: 'DE', enable: 'false' },
  ]);
});

test('widths that could not be read are not overwritten', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  line.mend();
  // A reply with code 0 but no data must fail the save before any PUT.
  line.fault = ({ method }) => (method === 'GET' ? { code: 0 } : undefined);
  await expect(saveRadioState(hotel, true, { widths: { 0: '40' } })).rejects.toThrow();
  expect(line.requests.filter(({ method }) => method === 'PUT')).toEqual([]);
});
