import { Image, StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { judgeNewVersion } from '#/core/helpers/version';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkData } from '#/model/create/types';
import { getWirelessBridgQualityName } from '#/model/devices/bridgeQuality';
import { type HeardWifi, kestroRepeaterScan } from '#/services/device/repeater';
import { HomeLoadingRing } from '../HomeLoadingRing';
import { renewRouterSession } from '../renewRouterSession';

const BOTH_BANDS_SINCE = 61;

/** Returns the Wi-Fis that the router hears. Older routers can only repeat those on 5 GHz. */
const scanForWifis = async (networkData: NetworkData): Promise<HeardWifi[]> => {
  const startedAt = Date.now();
  const radio = judgeNewVersion(networkData.masterList?.[0]?.softwareVersion, BOTH_BANDS_SINCE) ? undefined : '5G';
  const { success, msg, data } = await kestroRepeaterScan(Urls.kestro, await renewRouterSession(networkData), radio);
  const list = (data?.apList ?? []).filter(({ ssid }) => ssid);
  trackEvent(eventRecords.rspBridgeScan, { success, msg, useTime: Date.now() - startedAt, totalCount: list.length });
  if (!success) throw new Error(msg);
  return list;
};

/** The band, lock and signal of a Wi-Fi. */
const WifiSigns = ({ type, authMode, rssi }: HeardWifi) => {
  const { name, rssiImg } = getWirelessBridgQualityName(rssi || 0);
  return (
    <View style={styles.signs}>
      <StatusBadge text={type === '5G' ? '5G' : '2.4G'} />
      {authMode === 'OPEN' ? null : <Iconfont name="lock" size={18} color={Colors.text3} />}
      <Image source={rssiImg} resizeMode="contain" accessibilityLabel={name} style={styles.signal} />
    </View>
  );
};

type Props = { networkData: NetworkData; onChoose: (upstream: HeardWifi) => void };

/** Lists the Wi-Fis that the router hears. The user chooses the one from which the router gets its Internet. */
export function UpstreamList({ networkData, onChoose }: Props) {
  const t = I18n.t;
  const query = useRead(['upstreams', networkData.mainDeviceSn ?? ''], () => scanForWifis(networkData));
  const progressCard = (
    <Card>
      <HomeLoadingRing loading text={t('createNet.scaning')} />
    </Card>
  );
  const scanAgain = () => {
    trackEvent(eventRecords.evClickNwBridgeReScan);
    void query.refetch();
  };
  return (
    <Screen>
      {query.isFetching ? (
        progressCard
      ) : (
        <Reading
          query={query}
          loading={progressCard}
          isEmpty={(list) => !list.length}
          empty={<Empty icon="wifi-off" title={t('createNet.noUpstream')} text={t('createNet.noUpstreamTips')} />}
        >
          {(list) => (
            <Rows title={t('createNet.wifiList')}>
              {list.map((wifi) => (
                <Row
                  key={`${wifi.bssid} ${wifi.type}`}
                  title={wifi.ssid}
                  right={<WifiSigns {...wifi} />}
                  arrow={false}
                  onPress={() => onChoose(wifi)}
                />
              ))}
            </Rows>
          )}
        </Reading>
      )}
      {query.isFetching || query.error ? null : (
        <Button type="text" onPress={scanAgain}>
          {t('createNet.scanAgain')}
        </Button>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  signs: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  signal: { width: 20, height: 20 },
});
