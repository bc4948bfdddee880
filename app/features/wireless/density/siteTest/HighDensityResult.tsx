import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Verdict } from '#/components/screen/Verdict';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ChannelCircles } from './ChannelCircles';
import { freeChannels, NEEDED } from './testChannels';

const words = (key: string, params?: object) => I18n.t(`highDensity.${key}`, params);

/** Whether the place suits a room with many clients. */
export default function HighDensityResult({ route }: ScreenProps<'HighDensityResult'>) {
  const { network, problemResult, callBack } = route.params;
  useHeader({ title: words('result'), subtitle: network.networkName });
  const free = freeChannels(problemResult);
  const count = free?.length ?? 0;
  const verdict = !free ? 'Unknown' : count >= NEEDED ? 'Good' : 'Bad';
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
      <Verdict
        tone={verdict === 'Good' ? 'success' : 'warning'}
        title={words(`verdict${verdict}`)}
        text={words(free ? 'verdictText' : 'verdictUnknownText', { count, needed: NEEDED })}
      />
      <ChannelCircles record={problemResult} />
      {free ? (
        <Rows>
          {free.length ? <Row icon="wifi" title={words('freeChannels')} note={free.join(', ')} /> : null}
          {verdict === 'Bad' ? <Row icon="deng" title={words('advice')} note={words('adviceText')} /> : null}
        </Rows>
      ) : null}
    </Screen>
  );
}
