import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';

type Props = {
  networkItem: {
    networkName?: string;
    syncNimboStatus?: string;
    syncErrorMsg?: string;
    /** In milliseconds. */
    createTime?: number;
  };
  /** Offered by another user, so it has no status here yet. */
  isImport?: boolean;
  style?: StyleProp<ViewStyle>;
};

/**
 * A small card with a network's name and when it was created, or why it couldn't be copied to the cloud. With
 * `isImport` it shows only the name.
 */
export const NetworkItem = memo(({ networkItem, isImport, style }: Props) => {
  const { networkName = '', syncNimboStatus, syncErrorMsg, createTime } = networkItem;
  const failed = syncNimboStatus === 'SYNCERR';
  const created = createTime === undefined ? '' : formatDateTime(createTime, 'yyyy-MM-dd hh:mm:ss');
  return (
    <View style={[styles.card, style]}>
      <View style={[styles.badge, syncNimboStatus === 'SYNCOK' && styles.synced]}>
        <Text style={styles.initial}>{[...networkName][0]}</Text>
      </View>
      <View style={styles.lines}>
        <Text numberOfLines={1} style={styles.name}>
          {networkName}
        </Text>
        {isImport ? null : (
          <Text numberOfLines={1} style={[styles.status, failed && styles.failed]}>
            {failed ? syncErrorMsg : I18n.t('components.createAt', { time: created })}
          </Text>
        )}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  card: {
    height: 66.7,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 7,
    marginBottom: 8,
    paddingHorizontal: 16,
    backgroundColor: Colors.bg3,
  },
  badge: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.text2,
  },
  synced: { backgroundColor: Colors.primary5 },
  initial: { fontSize: 14, lineHeight: 20, fontWeight: '600', color: Colors.white },
  lines: { flex: 1, gap: 2 },
  name: { fontSize: 16, lineHeight: 22, fontWeight: '500', color: Colors.text1 },
  status: { fontWeight: '400', fontSize: 12, lineHeight: 16, color: Colors.text2 },
  failed: { color: Colors.warning5 },
});
