import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { ClientCountBlock } from '../blocks/ClientCountBlock';
import { askAbout } from '../blocks/deviceFigures';

const getSessions = cloudCall(
  (sn: string): CloudRequest<{ data: { userNumber?: number; session?: number } }> => ({
    method: 'GET',
    route: route`/logbiz/api/vu/usersession?sn=${sn}&access_token=`,
    timeout: 8000,
  }),
);

const Mark = ({ isOnline }: { isOnline: boolean }) => (
  <View style={styles.mark}>
    <Iconfont name="check-circle" size={18} color={isOnline ? Colors.success5 : Colors.text3} />
    <Text style={type.text}>{I18n.t(isOnline ? 'devDetailIntl.devOnline' : 'devDetailIntl.devOffline')}</Text>
  </View>
);

/** The gateway's clients and their connections. */
export function GatewayCounts({ page, isOnline }: { page: DevicePage; isOnline?: boolean }) {
  const { data } = useRead([...deviceKey(page), 'sessions'], () => askAbout(page, getSessions));
  const { userNumber, session } = data?.data ?? {};
  return (
    <ClientCountBlock
      head={isOnline === undefined ? null : <Mark isOnline={isOnline} />}
      counts={[
        { label: I18n.t('devDetailIntl.onlineClient'), value: userNumber },
        { label: I18n.t('devDetailIntl.session'), value: session },
      ]}
    />
  );
}

const styles = StyleSheet.create({ mark: { flexDirection: 'row', alignItems: 'center', gap: space.xs } });
