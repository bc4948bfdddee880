import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { Row } from '#/components/screen/Row';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { endShare, type Partner, partnersKey } from '#/features/netShare';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { FAMILY, INSTALLER } from './receivers';

/**
 * By the label of the invitation. Users who got access another way have none, such as the installer who handed over the
 * home.
 */
const receiverKinds: Record<string, { icon: string; name: string } | undefined> = {
  [FAMILY]: { icon: 'home-heart', name: 'netShare.shareText1' },
  [INSTALLER]: { icon: 'account-tie', name: 'netShare.shareText3' },
};

type Props = { network: NetworkRecord; person: Partner; onCanceled: () => void };

/**
 * Shows a user with whom the home is shared. A button ends the sharing once the user has confirmed that; then
 * `onCanceled` is called.
 */
export function PersonRow({ network, person, onCanceled }: Props) {
  const t = I18n.t;
  const { userName, userAliasName = '' } = person;
  const kind = receiverKinds[userAliasName];
  const endSharing = useWrite(
    async () => {
      await endShare(network, person);
      onCanceled();
    },
    partnersKey(network),
    () => toast.success(t('netShare.endedShare')),
  );
  const askToEnd = () =>
    askBefore(
      { title: t('netShare.endTitle'), message: t('netShare.endHome', { name: userName }), act: t('netShare.end') },
      () => endSharing.run(),
    );
  return (
    <Row
      icon={kind?.icon ?? 'account'}
      title={userName}
      note={kind && t(kind.name)}
      control={
        <Button
          size="small"
          accessibilityLabel={t('netShare.endWith', { name: userName })}
          loading={endSharing.isBusy}
          onPress={askToEnd}
        >
          {t('netShare.end')}
        </Button>
      }
    />
  );
}
