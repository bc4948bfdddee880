import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { removeWifi, visitorWifi } from '#/features/smartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Guests = NonNullable<Awaited<ReturnType<typeof visitorWifi>>>;

/** Without a gateway nobody knows what the network's scene is. */
const readGuests = async (network: NetworkRecord): Promise<Guests> => {
  const found = await visitorWifi(network);
  if (!found) throw new Error(I18n.t('NetSceneSmart.hasNotGW'));
  return found;
};

/** The guests' Wi-Fi of a scene, for as long as its card. Half ended it is read as it was, so that the rest can go, too. */
export const sceneGuests = () => {
  const draft = {};
  let ended: Guests | undefined;
  return {
    read: async (network: NetworkRecord): Promise<Guests> => (ended && isHalfMade(draft) ? ended : readGuests(network)),
    end: (network: NetworkRecord, shown: Guests): Promise<number> => {
      ended = shown;
      return removeWifi({ network, initState: shown.initState }, draft);
    },
  };
};
