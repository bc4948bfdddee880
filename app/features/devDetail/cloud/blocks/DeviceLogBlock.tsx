import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import type { DevicePage } from '../../common/devicePage';
import { type LogEntry, type LogPath, useDeviceLog } from './useDeviceLog';

const signs: Record<string, { icon: string; color: string } | undefined> = {
  reboot: { icon: 'restart', color: Colors.warning5 },
  upgrade: { icon: 'shengji', color: Colors.primary5 },
  device_intf_change: { icon: 'duankou', color: Colors.text2 },
};
const onlineSign = { icon: 'ON', color: Colors.text2 };

function Entry({ entry, timezone }: { entry: LogEntry; timezone?: string | null }) {
  const { icon, color } = signs[entry.logType] ?? onlineSign;
  return (
    <View style={styles.entry}>
      <Iconfont name={icon} size={20} color={color} />
      <View style={styles.words}>
        <Text style={type.text}>{entry.logDetail}</Text>
        <Text style={type.note}>{formatTimezoneTime(entry.operateTime, timezone ?? null, 'String')}</Text>
      </View>
    </View>
  );
}

type Props = {
  page: DevicePage;
  /** The log to read: gateways have another one than access points. */
  path?: LogPath;
};

/**
 * A card with what has happened to a device, newest first. A button reads older entries, or tries again after a
 * failure.
 */
export function DeviceLogBlock({ page, path = 'getAPLog' }: Props) {
  const t = I18n.t;
  const { data: entries = [], isSuccess, isFetching, hasNextPage, readNext, refetch } = useDeviceLog(page, path);
  const canReadMore = !isFetching && (hasNextPage || !isSuccess);
  return (
    <Card title={t('devDetailIntl.deviceLog')} more={clockNote('project', page.network.timezone)}>
      {isSuccess && !entries.length ? <Empty bare icon="history" title={t('devDetailIntl.noLog')} /> : null}
      <View>
        {entries.map((entry) => (
          <Entry key={entry.id} entry={entry} timezone={page.network.timezone} />
        ))}
      </View>
      {isFetching ? <ActivityIndicator /> : null}
      {canReadMore ? (
        <Button size="middle" style={styles.more} onPress={() => void (entries.length ? readNext() : refetch())}>
          {t('Common.more')}
        </Button>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  entry: { ...hairline, flexDirection: 'row', gap: space.m, paddingVertical: 10 },
  words: { flex: 1, gap: 2 },
  more: { alignSelf: 'center' },
});
