import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type WordsProps = { title: string; time?: string; color: string; isUrgent?: boolean; children: ReactNode };

/** What a notice says, below its title and time. */
export const NoticeWords = ({ title, time, color, isUrgent, children }: WordsProps) => (
  <View style={styles.words}>
    <View style={styles.head}>
      <Iconfont name="zhuyi2" size={20} color={color} />
      <View style={styles.names}>
        <Text role="heading" style={[type.header, isUrgent && styles.urgent]}>
          {title}
        </Text>
        {time ? <Text style={type.note}>{time}</Text> : null}
      </View>
    </View>
    {children}
  </View>
);

type RowProps = { title: string; disabled: boolean; onPress: () => void };

/** Opens the screen where the problem is solved. */
export const SettleRow = ({ title, isOpening, ...row }: RowProps & { isOpening: boolean }) => (
  <Row
    title={<Text style={styles.settle}>{title}</Text>}
    right={isOpening ? <ActivityIndicator size="small" /> : undefined}
    {...row}
  />
);

export const RemoveRow = ({ title, ...row }: RowProps) => (
  <Row title={<Text style={styles.remove}>{title}</Text>} {...row} />
);

const styles = StyleSheet.create({
  words: { gap: 2 },
  head: { flexDirection: 'row', gap: space.s, marginBottom: space.xs },
  names: { flex: 1 },
  urgent: { color: Colors.danger5 },
  settle: { ...type.name, color: Colors.primary5 },
  remove: { ...type.row, color: Colors.text2 },
});
