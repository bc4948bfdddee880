import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';

const pair = [{ icon: 'bridge' }, { icon: 'bridge' }] as const;
const withInternet: Drawing = {
  kind: 'chain',
  links: 'cable',
  nodes: [{ icon: 'hulianwang' }, { icon: 'gateway_new' }],
};
const throughRecorder: Drawing = { kind: 'chain', links: 'radio', nodes: [{ icon: 'gateway_new' }, ...pair] };

/** What bridges need for remote management. */
export default function BridgeRemoteMgrHelp() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.remoteMgntPrj') });
  return (
    <Screen>
      <Card title={t('netBridgeMng.operGuide')}>
        <Text style={type.text}>{t('netBridgeMng.remoteMgntTip1')}</Text>
        {Constant.isIntlVersion() ? null : <Picture source={withInternet} style={styles.picture} />}
        <Text style={type.text}>{t('netBridgeMng.remoteMgntTip2')}</Text>
        <Picture source={throughRecorder} style={styles.picture} />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { width: '100%' } });
