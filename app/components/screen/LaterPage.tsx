import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** Stands where a page will be: says what was opened, and that its page is still to come. */
export default function LaterPage({ route }: { route: { params?: object } }) {
  const { network } = (route.params ?? {}) as { network?: { networkName?: string } };
  useHeader({ title: network?.networkName || I18n.t('home.laterTitle') });
  return (
    <Screen>
      <Empty icon="progress-clock" title={I18n.t('home.laterTitle')} text={I18n.t('home.laterText')} />
    </Screen>
  );
}
