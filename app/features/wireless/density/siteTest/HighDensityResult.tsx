import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ChannelCircles } from './ChannelCircles';
import { CHANNELS_NEEDED, countMeasured5GChannels } from './testChannels';

const words = (key: string, params?: object) => I18n.t(`highDensity.${key}`, params);

/**
 * Shows the rate that was measured on each channel, and whether enough channels were measured for the user to judge if
 * the place suits many clients. He can test again.
 */
export default function HighDensityResult({ route }: ScreenProps<'HighDensityResult'>) {
  const { network, problemResult, callBack } = route.params;
  useHeader({ title: words('result'), subtitle: network.networkName });
  const count = countMeasured5GChannels(problemResult);
  const isEnough = count >= CHANNELS_NEEDED;
  return (
    <Screen
      foot={
        <Button
          onPress={() => {
            back(route);
            callBack();
          }}
        >
          {words('testAgain')}
        </Button>
      }
    >
      <ResultHeader
        tone={isEnough ? 'primary' : 'warning'}
        title={words(isEnough ? 'tested' : 'tooFew')}
        text={words('measuredText', { count, needed: CHANNELS_NEEDED })}
      />
      <ChannelCircles record={problemResult} />
      <Rows>
        <Row icon="deng" title={words('advice')} note={words('adviceText')} />
      </Rows>
    </Screen>
  );
}
