import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getBindBossState } from '../requests';

/** Opens the form for a new company, unless the user has asked to join one. */
export const useCreateCompany = (open: typeof navigate = navigate) =>
  useWrite(
    async () => Constant.isIntlVersion() && (await getBindBossState()).data?.bindStatus === 'Init',
    [],
    (waits) => {
      if (waits) return toast.showCenterTips(I18n.t('staffCompany.createCompanyTips'), 4000);
      trackEvent(eventRecords.teamManage);
      open('StaffCompanyCreate', { title: '' });
    },
  );
