/*
 * Reads a network's channel offer twice in the international edition, with and without the list of
 * outdoor models, and compares what two models get.
 */
import { Constant } from '#/core/constants/Constant';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { channelsFor, readOffer } from './channelOffer';

const sim = useSimulator();
const line = useFaultyLine(sim);

test('an access point that may be outdoors is offered what is allowed everywhere', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(Constant, 'isIntlVersion').mockReturnValue(true);
  await signIn();
  const hotel = networkOf(sim, 'harborview0001');
  const offered = async () => {
    const offer = await readOffer(hotel);
    return ['KIV40', 'HUX50'].map((model) => channelsFor(offer, model).high);
  };
  const [indoor, outdoor] = await offered();
  // If both lists were equal, their common part would equal each, and the last check would prove
  // nothing.
  expect(indoor).not.toEqual(outdoor);
  const everywhere = indoor?.filter((channel) => outdoor?.includes(channel));
  // Code 9 leaves `outdoorModels` undefined while both channel lists still arrive, so
  // `channelsFor` intersects them.
  line.fault = ({ route }) => (route.includes('deviceclass/outdoor') ? { code: 9, msg: 'busy' } : undefined);
  expect(await offered()).toEqual([everywhere, everywhere]);
});
