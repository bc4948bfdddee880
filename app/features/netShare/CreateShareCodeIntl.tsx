import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Invite } from './Invite';

type Props = { route: { params: { network: NetworkRecord } } };

export default function CreateShareCodeIntl({ route }: Props) {
  return <Invite network={route.params.network} title={I18n.t('netShare.shareNet')} isIntl />;
}
