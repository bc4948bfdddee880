/*
 * Holds up the setup when the end that a bridge plays doesn't suit its group, and offers the ways
 * on from there. The role that came with the step's parameters picks title, text and buttons
 * together: an AP can only go back, while with other roles the user can go on or scan another
 * bridge first.
 */
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { back, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { openLinkStep } from './openLinkStep';
import type { ExaminedBridge } from './SetupBridge';
import { SetupHead, type StepProps, setupStep } from './setupStep';

/** Warns that the link has no bridge at the recorder yet, or already has one. */
export default setupStep(({ visit, bridge }: StepProps<ExaminedBridge>) => {
  const t = I18n.t;
  const { role, hasFirmware } = bridge;
  // NetBrideManage opens this step only if isOddOne is true, so the role alone tells its two cases
  // apart.
  const isSecond = role === 'AP';
  /** The bridge is examined again, because its role may have changed. */
  const connectAgain = (
    <Button type="primary" onPress={() => back({ key: visit })}>
      {t('netBridgeMng.dialed')}
    </Button>
  );
  const goOn = (
    <Button key="on" onPress={() => openLinkStep(bridge, hasFirmware)}>
      {t('netBridgeMng.configTip2')}
    </Button>
  );
  const recorderFirst = (
    <Button key="first" type="primary" onPress={() => navigate('ScanCode')}>
      {t('netBridgeMng.configTip1')}
    </Button>
  );
  return (
    <Screen top={<SetupHead step={0} />} foot={isSecond ? connectAgain : [goOn, recorderFirst]}>
      <ResultHeader
        tone="warning"
        title={t(isSecond ? 'netBridgeMng.secondAp' : 'netBridgeMng.noApYet')}
        text={t(isSecond ? 'netBridgeMng.bridgeWithAPTip' : 'netBridgeMng.bridgeWithAP')}
      />
    </Screen>
  );
});
