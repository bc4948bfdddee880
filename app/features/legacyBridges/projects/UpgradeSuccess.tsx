import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Says that the wireless bridge has got its firmware and installs it now. Leads back to the bridge. While a project is
 * set up (without `isDetail`), the user can also go on to the next bridge.
 */
export default function UpgradeSuccess({ route }: ScreenProps<'UpgradeSuccess'>) {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.upgradeBridge') });
  const isDetail = route.params?.isDetail;
  const goBack = () => back(route);
  return (
    <Screen
      foot={
        isDetail ? (
          <Button type="primary" onPress={goBack}>
            {t('netBridgeMng.returnDetailPage')}
          </Button>
        ) : (
          [
            <Button key="this" onPress={goBack}>
              {t('netBridgeMng.startConfig')}
            </Button>,
            <Button key="next" type="primary" onPress={() => replace('creatNetBrideLead')}>
              {t('netBridgeMng.scanNextDevice')}
            </Button>,
          ]
        )
      }
    >
      <ResultHeader
        tone="success"
        title={t('netBridgeMng.firmwareSent')}
        text={t('netBridgeMng.bridgeUpgradeWaiting')}
      />
      <Notice text={t('netBridgeMng.keepPower')} />
      {isDetail ? null : <Notice tone="primary" text={t('netBridgeMng.setUpLater')} />}
    </Screen>
  );
}
