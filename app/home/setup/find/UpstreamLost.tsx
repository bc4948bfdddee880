import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

type Props = { onRetry: () => void; onChooseUpstream: () => void };

/** Tells the user that the Wi-Fi that the router repeats gives it no Internet. He can choose that Wi-Fi again. */
export function UpstreamLost({ onRetry, onChooseUpstream }: Props) {
  const t = I18n.t;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onRetry}>
          {t('createNet.restry')}
        </Button>
      }
    >
      <ResultHeader tone="warning" title={t('createNet.upstreamLost')} text={t('createNet.upstreamLostTips')} />
      <Rows>
        <Row
          icon="wifi"
          title={t('createNet.wirelessBridge')}
          note={t('createNet.wirelessBridgeTips')}
          onPress={onChooseUpstream}
        />
      </Rows>
    </Screen>
  );
}
