/*
 * Shows the `Invite` page in its international form for the network in the route's parameters.
 */
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { Invite } from './Invite';

export default function CreateShareCodeIntl({ route }: ScreenProps<'CreateShareCode'>) {
  return <Invite network={route.params.network} title={I18n.t('netShare.shareNet')} isIntl />;
}
