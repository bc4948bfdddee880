import type { RouteProp } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

type Props = { route: RouteProp<Record<string, { network?: { networkName?: string }; title?: string } | undefined>> };

/** Stands where a page will be: says what was opened, and that its page is still to come. */
export default function LaterPage({ route }: Props) {
  const { network, title = network?.networkName } = route.params ?? {};
  useHeader({ title: title || I18n.t('home.laterTitle') });
  return (
    <Screen>
      <Empty icon="progress-clock" title={I18n.t('home.laterTitle')} text={I18n.t('home.laterText')} />
    </Screen>
  );
}
