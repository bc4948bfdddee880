import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { FamilyList } from './FamilyList';

/** The events where branded kits are handed out. */
export default function TavrinList({ route }: ScreenProps<'TavrinList'>) {
  return <FamilyList route={route} title={I18n.t('Workshop.workshopList')} family="tavrin" />;
}
