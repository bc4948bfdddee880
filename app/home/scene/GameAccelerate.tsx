import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { changeWifis } from '#/features/netSettings';
import { wifiKey } from '#/model/readKeys';
import { isBoosted, isSsidOff } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { isLookOnly, LookOnly } from '../shared/LookOnly';
import { useHomeWifi } from '../shared/useHomeWifi';

type Props = { network: NetworkRecord; ssid: Ssid };

/** A Wi-Fi with a switch that gives games priority on it. */
function GameWifi({ network, ssid }: Props) {
  const { wlanId, ssidName } = ssid;
  const isOff = isSsidOff(ssid);
  const hasPriority = !isOff && isBoosted(ssid);
  const savePriority = useWrite(
    (isOn: boolean) =>
      changeWifis(network, true, (currentSsids) =>
        currentSsids.map((otherSsid) =>
          `${otherSsid.wlanId}` === `${wlanId}` ? { ...otherSsid, xpressEnable: `${isOn}` } : otherSsid,
        ),
      ),
    wifiKey(network),
  );
  return (
    <SwitchRow
      icon="wifi"
      title={ssidName}
      note={isOff ? I18n.t('scene.gameWifiOff') : undefined}
      // While it is saved, the switch shows the new state.
      value={savePriority.isBusy ? !hasPriority : hasPriority}
      loading={savePriority.isBusy}
      disabled={isOff || isLookOnly(network)}
      onChange={savePriority.run}
    />
  );
}

/** Lists the home's Wi-Fis, each with a switch that gives games priority on it. */
export default function GameAccelerate({ route }: ScreenProps<'GameAccelerate'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('scene.gameName'), subtitle: network.networkName });
  const { gameWifis, error, isFetching, isRefetching, refetch } = useHomeWifi(network);
  return (
    <Screen refreshing={isRefetching} onRefresh={() => void refetch()}>
      <LookOnly network={network} />
      <Text style={type.text}>{t('scene.gameText')}</Text>
      <Reading
        query={{ data: gameWifis, error, isFetching, refetch }}
        isEmpty={({ length }) => !length}
        empty={<Empty icon="wifi" title={t('scene.gameNoWifi')} />}
      >
        {(ssidList) => (
          <Rows>
            {ssidList.map((ssid) => (
              <GameWifi key={`${ssid.wlanId}`} {...{ network, ssid }} />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
