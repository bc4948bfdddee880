import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getMembership } from '../membership';
import { regionTable } from '../regions/regionTable';
import type { Company } from '../teamCalls';
import { changeCompany, createCompany } from './saveCompany';

const readCompany = () => {
  const { team = {}, teamMember } = getMembership();
  return {
    isNew: !teamMember?.teamId,
    teamName: team.teamName ?? '',
    cityCode: `${team.cityCode ?? ''}`,
    companyPhone: team.companyPhone ?? '',
  };
};

/**
 * Returns the user's company as it was when the form opened, and a function that saves it. After creating a company,
 * the page with the next steps opens; after a change, the user is back on the previous page.
 */
export const useSaveCompany = (route: ScreenProps<'StaffCompanyCreate'>['route']) => {
  const [before] = useState(readCompany);
  const [fault, setFault] = useState<string>();
  const [earlierSave] = useState({});
  const write = useWrite(
    (form: Company, changes: Partial<Company>) =>
      before.isNew ? createCompany(form, earlierSave) : changeCompany(changes),
    [],
    (teamData) => {
      if (!before.isNew) return back(route);
      replace('StaffCompanyCreateSuccess', {
        title: I18n.t('staffCompany.buildCompanyTitle'),
        AllCityList: regionTable,
        teamData,
      });
    },
    { setFault },
  );
  const save = (form: Company, changes: Partial<Company>) => {
    trackEvent(eventRecords.teamUpdate);
    write.run(form, changes);
  };
  return { before, save, isBusy: write.isBusy, fault };
};

/** Sets the header of the company's form, which asks before changes are lost. */
export const useCompanyHeader = (route: ScreenProps<'StaffCompanyCreate'>['route'], isChanged: boolean) =>
  useHeader({
    title: route.params?.title || I18n.t('staffCompany.buildCompanyTitle'),
    onBack: useWayBack(route, isChanged),
  });
