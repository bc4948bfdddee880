import { useHeader } from '#/components/header/useHeader';
import { Constant } from '#/core/constants/Constant';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { DomesticForm } from './DomesticForm';
import { IntlForm } from './IntlForm';

/** Creates the user's company, or changes it. */
export default function StaffCompanyCreate({ route }: ScreenProps<'StaffCompanyCreate'>) {
  useHeader({ title: route.params?.title || I18n.t('staffCompany.buildCompanyTitle') });
  return Constant.isIntlVersion() ? <IntlForm route={route} /> : <DomesticForm route={route} />;
}
