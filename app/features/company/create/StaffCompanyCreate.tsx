import { Constant } from '#/core/constants/Constant';
import type { ScreenProps } from '#/core/navigation';
import { DomesticForm } from './DomesticForm';
import { IntlForm } from './IntlForm';

/** Creates the user's company, or changes it. */
export default function StaffCompanyCreate({ route }: ScreenProps<'StaffCompanyCreate'>) {
  return Constant.isIntlVersion() ? <IntlForm route={route} /> : <DomesticForm route={route} />;
}
