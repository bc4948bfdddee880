import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { removeWifi, visitorWifi } from '#/features/smartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The guests' Wi-Fi, as the parameters of its editor. */
type GuestWifi = NonNullable<Awaited<ReturnType<typeof visitorWifi>>>;

/** Throws if the network has no gateway, because its scene is then unknown. */
const readGuestWifi = async (network: NetworkRecord): Promise<GuestWifi> => {
  const guestWifi = await visitorWifi(network);
  if (!guestWifi) throw new Error(I18n.t('NetSceneSmart.hasNotGW'));
  return guestWifi;
};

/**
 * Reads and deletes the guests' Wi-Fi of a scene. Keep the result as long as the card: after an incomplete deletion,
 * `read` returns the deleted Wi-Fi, so that the rest can be deleted.
 */
export const sceneGuests = () => {
  const draft = {};
  let deletedWifi: GuestWifi | undefined;
  return {
    read: async (network: NetworkRecord): Promise<GuestWifi> =>
      deletedWifi && isHalfMade(draft) ? deletedWifi : readGuestWifi(network),
    end: (network: NetworkRecord, guestWifi: GuestWifi): Promise<number> => {
      deletedWifi = guestWifi;
      return removeWifi({ network, initState: guestWifi.initState }, draft);
    },
  };
};
