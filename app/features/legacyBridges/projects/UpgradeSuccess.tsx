import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { Verdict } from '#/components/screen/Verdict';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** The bridge has its firmware and installs it. */
export default function UpgradeSuccess({ route }: ScreenProps<'UpgradeSuccess'>) {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.upgradeBridge') });
  const isDetail = route.params?.isDetail;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => (isDetail ? back(route) : replace('creatNetBrideLead'))}>
          {t(isDetail ? 'netBridgeMng.returnDetailPage' : 'netBridgeMng.scanNextDevice')}
        </Button>
      }
    >
      <Verdict tone="success" title={t('netBridgeMng.firmwareSent')} text={t('netBridgeMng.bridgeUpgradeWaiting')} />
      <Notice text={t('netBridgeMng.keepPower')} />
    </Screen>
  );
}
