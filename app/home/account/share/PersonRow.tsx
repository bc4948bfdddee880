import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { Toast } from '#/components/overlay/Toast';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { endShare, type Partner, partnersKey } from '#/features/netShare';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { INSTALLER } from './receivers';

type Props = { network: NetworkRecord; person: Partner; onCanceled: () => void };

/** Somebody who can open the home, and the way to end that. */
export function PersonRow({ network, person, onCanceled }: Props) {
  const t = I18n.t;
  const { userName, userAliasName } = person;
  const isInstaller = userAliasName === INSTALLER;
  const end = useWrite(
    async () => {
      await endShare(network, person);
      onCanceled();
    },
    partnersKey(network),
    () => Toast.success(t('netShare.endedShare')),
  );
  const askToEnd = () =>
    askBefore(
      { title: t('netShare.endTitle'), message: t('netShare.endHome', { name: userName }), act: t('netShare.end') },
      () => end.run(),
    );
  return (
    <Row
      icon={isInstaller ? 'account-tie' : 'home-heart'}
      title={userName}
      note={t(isInstaller ? 'netShare.shareText3' : 'netShare.shareText1')}
      control={
        <Button
          size="small"
          accessibilityLabel={t('netShare.endWith', { name: userName })}
          loading={end.isBusy}
          onPress={askToEnd}
        >
          {t('netShare.end')}
        </Button>
      }
    />
  );
}
