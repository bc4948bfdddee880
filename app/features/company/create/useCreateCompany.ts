import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { getBindBossState } from '../requests';

/** Whoever waits to be taken into a company gets to see that request instead of a new company. */
export const useCreateCompany = (open: typeof navigate = navigate) =>
  useWrite(
    async () => Constant.isIntlVersion() && (await getBindBossState()).data?.bindStatus === 'Init',
    [],
    (waits) => {
      if (!waits) return open('StaffCompanyCreate', { title: '' });
      toast.showCenterTips(I18n.t('staffCompany.createCompanyTips'), 4000);
      open('JoinCompany');
    },
  );
