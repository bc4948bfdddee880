import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Lists films and explanations about wireless bridges. */
export default function BridgeGuide() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.operGuide') });
  return (
    <Screen>
      <Rows title={t('netBridgeMng.films')}>
        <Row
          icon="play-circle"
          title={t('netBridgeMng.noExternalGuide')}
          onPress={() => navigate('BridgeGuideVideo', { isCloud: 0 })}
        />
        <Row
          icon="play-circle"
          title={t('netBridgeMng.connExternalGuide')}
          onPress={() => navigate('BridgeGuideVideo', { isCloud: 1 })}
        />
      </Rows>
      <Rows>
        <Row icon="wifi" title={t('netBridgeMng.joinBridgeTitle')} onPress={() => navigate('BridgeConnectGuide')} />
        <Row icon="cloud" title={t('netBridgeMng.remoteMgntPrj')} onPress={() => navigate('BridgeRemoteMgrHelp')} />
      </Rows>
    </Screen>
  );
}
