import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Failure } from '#/components/screen/Failure';
import { Skeleton } from '#/components/screen/Skeleton';
import { hairline, space, type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { passwordOf } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import type { Ssid } from '#/services/device/wireless';
import { useFamilyWifi } from '../shared/useFamilyWifi';

const bandOf = ({ relatedRadio }: Ssid) => {
  if (relatedRadio === '1,2') return '2.4G/5G';
  return relatedRadio === '2' ? '5G' : '2.4G';
};

/** Copies the name and password of a Wi-Fi. */
const copy = async (ssid: Ssid) => {
  trackEvent(eventRecords.evClickBaseShareWifi, { radio: bandOf(ssid) });
  await clipboard.setString(`wifi:${ssid.ssidName}\n${I18n.t('common.password')}:${passwordOf(ssid)}`);
  toast.showCenterTips(I18n.t('baseScene.wifiCopyTips'));
};

/** A Wi-Fi with its password and its band. A button copies its name and password. */
function Wifi({ ssid }: { ssid: Ssid }) {
  const t = I18n.t;
  const pwd = passwordOf(ssid);
  return (
    <View style={styles.wifi}>
      <View style={styles.words}>
        <Text style={type.name}>{ssid.ssidName}</Text>
        <Text style={type.text}>{pwd ? t('baseScene.passwordTips', { pwd }) : t('baseScene.noPassword')}</Text>
        <Text style={type.note}>{t('baseScene.sigalTips', { signal: bandOf(ssid) })}</Text>
      </View>
      <Button
        size="small"
        onPress={() => void copy(ssid)}
        accessibilityLabel={labelled(t('common.copy'), ssid.ssidName)}
      >
        {t('common.copy')}
      </Button>
    </View>
  );
}

/** The family's Wi-Fi, with its names and passwords. */
export function WifiCard({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const title = t('baseScene.wifiSetName');
  const { isKnown, master, error, refetch, edit } = useFamilyWifi(network);
  if (!isKnown) return error ? <Failure error={error} onRetry={refetch} /> : <Skeleton kind="rows" rows={3} />;
  return (
    <Card title={title} more={t('baseScene.change')} onMore={edit}>
      {master?.ssidList.map((ssid) => <Wifi key={`${ssid.wlanId}`} ssid={ssid} />) ?? (
        <Text style={type.text}>{t('netInfo.notFound', { nameEn: title })}</Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  wifi: { ...hairline, flexDirection: 'row', alignItems: 'center', gap: space.m, paddingTop: space.m },
  words: { flex: 1, gap: 2 },
});
