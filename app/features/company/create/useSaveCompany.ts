import { back, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { regionTable } from '../regions/regionTable';
import type { Company } from '../teamCalls';
import { changeCompany, createCompany } from './saveCompany';

/** A new company leads on to its next steps, a changed one back to where it was opened. */
export const useSaveCompany = (route: ScreenProps<'StaffCompanyCreate'>['route'], isNew: boolean) => {
  const write = useWrite(
    (form: Company, changes: Partial<Company>) => (isNew ? createCompany(form) : changeCompany(changes)),
    [],
    (teamData) => {
      if (!isNew) return back(route);
      replace('StaffCompanyCreateSuccess', {
        title: I18n.t('staffCompany.buildCompanyTitle'),
        AllCityList: regionTable,
        teamData,
      });
    },
  );
  const save = (form: Company, changes: Partial<Company>) => {
    trackEvent(eventRecords.teamUpdate);
    write.run(form, changes);
  };
  return { save, isBusy: write.isBusy, fault: write.fault };
};
