import { useState } from 'react';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { Constant } from '#/core/constants/Constant';
import { back, navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { hasHomeWifis } from '#/model/devices/leader';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { getSmartSceneWirelessList } from '#/model/scene/smart/getSmartSceneWirelessList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { useProgram } from '../../useProgram';
import { useSwitchOff } from '../../useSwitchOff';
import { GuestRows } from './GuestRows';
import { endHomeGuests, readHomeGuests } from './homeGuests';
import { sceneGuests } from './sceneGuests';

const keyOf = ({ lnid }: NetworkRecord) => ['guests', lnid];

const loading = <Skeleton kind="block" />;

/**
 * Returns a function that ends the guests' Wi-Fi with `deleteWifi`, once the user agrees. `isHome`: the Wi-Fi is a home
 * router's. Otherwise, a page shows afterwards how the devices apply the change.
 */
const useEndGuests = (
  { network, fromNimbo, updateApplyStatus }: SceneCardProps,
  { deleteWifi, isHome = false }: { deleteWifi: () => Promise<unknown>; isHome?: boolean },
) =>
  useSwitchOff({
    network,
    fromNimbo,
    queryKey: keyOf(network),
    title: I18n.t('sceneApply.closeVwifiTitle'),
    message: I18n.t('sceneApply.confirmCloseVwifiHint'),
    endProgram: () => {
      trackEvent(eventRecords.evClickCloseVisitorWifi, undefined, { network, fromNimbo });
      return deleteWifi();
    },
    workType: 'wireless',
    showsProgress: !isHome,
    endsOnSite: isHome,
    // In the home editions, the card was opened from the Family tab.
    onEnded: () => {
      if (!isHome || !Constant.isHomeApp()) return;
      updateApplyStatus({ name: 'guest_ssid', status: false });
      back();
    },
  });

/** Returns what applies to the guests: their VLAN, a speed limit, and whether they can't reach the other networks. */
const factsOf = ({ vlan, flowCfg, canGotoOtherLan }: SceneBusinessItem) => [
  `VLAN ${vlan}`,
  ...(flowCfg.isLimit ? [I18n.t('sceneApply.LimitNetSpeed')] : []),
  ...(canGotoOtherLan ? [] : [I18n.t('sceneApply.prohibitLintIntranet')]),
];

/** Shows the guests' Wi-Fis of a home router, which the user can edit or end. */
function HomeGuestWifi(props: SceneCardProps) {
  const { network, fromNimbo } = props;
  const query = useProgram(network, [...keyOf(network), `${fromNimbo}`], {
    read: () => readHomeGuests(network, fromNimbo),
    isInUse: ({ guests }) => guests.isOpen,
  });
  // Only the cloud knows the limits and the isolation.
  const { data: businesses } = useRead([...keyOf(network), 'businesses'], () => getSmartSceneWirelessList(network));
  const { askToEnd, isEnding, mayEnd } = useEndGuests(props, {
    deleteWifi: () => endHomeGuests(network, fromNimbo),
    isHome: true,
  });
  const factsAbout = ({ wlanId, vlanId }: Ssid) => {
    const business = businesses?.find(({ isOpen, wireCfg }) => isOpen && wireCfg.wlanId === Number(wlanId));
    if (business) return factsOf(business);
    return vlanId ? [`VLAN ${vlanId}`] : [];
  };
  return (
    <Reading query={query} loading={loading} failure={I18n.t('sceneApply.guestsNotRead')}>
      {({ guests, groups }) => (
        <GuestRows
          guests={guests.ssidList.map((ssid) => ({ name: ssid.ssidName, facts: factsAbout(ssid) }))}
          onEdit={() => navigate('HomeWifiConfig', { network, fromNimbo, ssidConfig: guests, ssidConfigList: groups })}
          onEnd={askToEnd}
          isBusy={isEnding}
          mayEnd={mayEnd}
        />
      )}
    </Reading>
  );
}

/**
 * Shows the guests' Wi-Fi of a business network, which the user can edit or end. Warns if guests can reach the other
 * networks.
 */
function SceneGuestWifi(props: SceneCardProps) {
  const t = I18n.t;
  const { network, fromNimbo } = props;
  const [guests] = useState(sceneGuests);
  const query = useProgram(network, keyOf(network), {
    read: () => guests.read(network),
    isInUse: ({ isEdit }) => isEdit,
  });
  const { askToEnd, isEnding, mayEnd } = useEndGuests(props, {
    deleteWifi: async () => query.data && guests.end(network, query.data),
  });
  return (
    <Reading query={query} loading={loading} failure={t('sceneApply.guestsNotRead')}>
      {(editor) => {
        const { wireCfg, canGotoOtherLan } = editor.initState;
        const risk = canGotoOtherLan ? [t('sceneApply.guestsReachOthers')] : [];
        return (
          <GuestRows
            guests={[{ name: wireCfg.ssidName, facts: [...factsOf(editor.initState), ...risk] }]}
            reachOthers={canGotoOtherLan}
            onEdit={() =>
              navigate('SmartSceneWirelessConfig', {
                ...editor,
                network,
                fromNimbo,
                startTime: Date.now(),
              })
            }
            onEnd={askToEnd}
            isBusy={isEnding}
            mayEnd={mayEnd}
          />
        );
      }}
    </Reading>
  );
}

/** The Wi-Fi that a network has for its guests. */
export default function VisitorWifi(props: SceneCardProps) {
  return hasHomeWifis(props.network) ? <HomeGuestWifi {...props} /> : <SceneGuestWifi {...props} />;
}
