/*
 * Shows a fixed set of paragraphs with one button, which records the user's consent at the cloud
 * for the network's group. Success closes the page and then calls `cb` from the route's
 * parameters, through which the caller continues. Whoever leaves the page without agreeing doesn't
 * trigger `cb`. If the user may only look, a note stands in place of the button.
 */
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { setUserAgreeNvrUserAgreement } from '#/services/cloud/cameras';
import { cameraKey } from './cameras';
import { hasAgreed } from './recorders';

/**
 * Gives the text keys ending in 1 to 5, in reading order. They are translated only when the page
 * renders, not when the module loads.
 */
const paragraphs = [1, 2, 3, 4, 5].map((index) => `nvrUserAgreement.userAgreement${index}`);

/**
 * Shows the terms under which the cloud signs in to a network's video recorders. Once the user has agreed, the page
 * closes, and what he was about to do goes on.
 */
export default function NvrUserAgreement({ route }: ScreenProps<'NvrUserAgreement'>) {
  const t = I18n.t;
  const { network, cb } = route.params;
  useHeader({ title: t('nvrUserAgreement.userAgreement'), subtitle: network.networkName });
  const agree = useWrite(
    () =>
      changeAtCloud(
        network,
        (groupId) => setUserAgreeNvrUserAgreement(groupId, true),
        () => hasAgreed(network),
      ),
    cameraKey(network),
    () => {
      // The page closes first, so that a page which `cb` opens isn't the one affected by going
      // back. `cb` is optional: without it, the page just closes.
      back(route);
      cb?.();
    },
  );
  return (
    <Screen
      foot={
        lookOnlyNote(network) ?? (
          <Button type="primary" loading={agree.isBusy} onPress={() => agree.run()}>
            {t('nvrUserAgreement.agree')}
          </Button>
        )
      }
    >
      <Card>
        {paragraphs.map((key) => (
          <Text key={key} style={type.text}>
            {t(key)}
          </Text>
        ))}
      </Card>
    </Screen>
  );
}
