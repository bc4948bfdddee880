import { useState } from 'react';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { Constant } from '#/core/constants/Constant';
import { back, navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useProgram } from '../../useProgram';
import { useSwitchOff } from '../../useSwitchOff';
import { GuestRows } from './GuestRows';
import { endHomeGuests, readHomeGuests } from './homeGuests';
import { sceneGuests } from './sceneGuests';

const keyOf = ({ lnid }: NetworkRecord) => ['guests', lnid];

const loading = <Skeleton kind="block" />;

const useEnding = (
  { network, fromNimbo, updateApplyStatus }: SceneCardProps,
  work: () => Promise<unknown>,
  isHome = false,
) =>
  useSwitchOff({
    network,
    fromNimbo,
    keys: keyOf(network),
    title: I18n.t('sceneApply.closeVwifiTitle'),
    message: I18n.t('sceneApply.confirmCloseVwifiHint'),
    work: () => {
      trackEvent(eventRecords.evClickCloseVisitorWifi, undefined, { network, fromNimbo });
      return work();
    },
    workType: 'wireless',
    hasPush: !isHome,
    // A home owner came from the tab that lists what his home does.
    onEnded: () => {
      if (!isHome || !Constant.isHomeApp()) return;
      updateApplyStatus({ name: 'guest_ssid', status: false });
      back();
    },
  });

/** The guests' Wi-Fi of a home router is one of its three. */
function HomeGuestWifi(given: SceneCardProps) {
  const { network, fromNimbo } = given;
  const read = useProgram(
    network,
    [...keyOf(network), `${fromNimbo}`],
    () => readHomeGuests(network, fromNimbo),
    ({ guests }) => guests.isOpen,
  );
  const { askToEnd, isEnding } = useEnding(given, () => endHomeGuests(network, fromNimbo), true);
  return (
    <Reading read={read} loading={loading} failure={I18n.t('sceneApply.guestsNotRead')}>
      {({ guests, groups }) => (
        <GuestRows
          guests={guests.ssidList.map(({ ssidName }) => ({ name: ssidName, facts: [] }))}
          onEdit={() => navigate('HomeWifiConfig', { network, fromNimbo, ssidConfig: guests, ssidConfigList: groups })}
          onEnd={askToEnd}
          isBusy={isEnding}
        />
      )}
    </Reading>
  );
}

function SceneGuestWifi(given: SceneCardProps) {
  const t = I18n.t;
  const { network, fromNimbo } = given;
  const [guests] = useState(sceneGuests);
  const read = useProgram(
    network,
    keyOf(network),
    () => guests.read(network),
    ({ isEdit }) => isEdit,
  );
  const { askToEnd, isEnding } = useEnding(given, async () => {
    return read.data && guests.end(network, read.data);
  });
  return (
    <Reading read={read} loading={loading} failure={t('sceneApply.guestsNotRead')}>
      {(editor) => {
        const { wireCfg, vlan, flowCfg, canGotoOtherLan } = editor.initState;
        const facts = [
          `VLAN ${vlan}`,
          ...(flowCfg.isLimit ? [t('sceneApply.LimitNetSpeed')] : []),
          ...(canGotoOtherLan ? [] : [t('sceneApply.prohibitLintIntranet')]),
        ];
        return (
          <GuestRows
            guests={[{ name: wireCfg.ssidName, facts }]}
            reachOthers={canGotoOtherLan}
            onEdit={() =>
              navigate('SmartSceneWirelessConfig', {
                ...editor,
                network,
                fromNimbo,
                canSetVlan1: true,
                startTime: Date.now(),
              })
            }
            onEnd={askToEnd}
            isBusy={isEnding}
          />
        );
      }}
    </Reading>
  );
}

/** The Wi-Fi that a network has for its guests. */
export default function VisitorWifi(given: SceneCardProps) {
  const isHome = given.network.masterList?.[0]?.productType === 'WIM';
  return isHome ? <HomeGuestWifi {...given} /> : <SceneGuestWifi {...given} />;
}
