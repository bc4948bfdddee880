import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

const timeOf = (time: number | string) => {
  const zone = store.getState().app.nimboAuth?.timeZone ?? null;
  return [formatTimezoneTime(time, zone, 'String'), clockNote('account', zone)].filter(Boolean).join(' · ');
};

type Props = {
  title?: string;
  time?: number | string;
  unread: boolean;
  onRead: () => void;
};

/** Shows a message's title and time. A press on an unread one marks it as read. */
export const MessageHead = ({ title = '', time, unread, onRead }: Props) => (
  <Press
    disabled={!unread}
    onPress={onRead}
    aria-label={unread ? I18n.t('msgCenter.unread', { title }) : title}
    style={styles.head}
  >
    <Iconfont name="message-text" size={20} color={unread ? Colors.primary5 : Colors.text3} />
    <View style={styles.names}>
      <Text style={type.header}>{title}</Text>
      {time ? <Text style={type.note}>{timeOf(time)}</Text> : null}
    </View>
  </Press>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', gap: space.s },
  names: { flex: 1 },
});
