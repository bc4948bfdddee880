import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { FamilyList } from './FamilyList';

/** Lists the workshops of an organiser. */
export default function WorkshopList({ route }: ScreenProps<'WorkshopList'>) {
  return <FamilyList route={route} title={I18n.t('Workshop.workshop')} family="workshop" />;
}
