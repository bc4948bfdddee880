import { useEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getUserAgreementContent } from '#/services/cloud/agreements';
import { Paper } from './Paper';

/** The user agreement, which is accepted when registering. */
export default function RegisterXy() {
  useHeader({ title: I18n.t('register.userRegisterProtocal') });
  const { data, error, isFetching, refetch } = useRead(['userAgreement'], getUserAgreementContent);
  useEffect(() => {
    if (error) toast.show(I18n.t('register.networkCannotOK'));
  }, [error]);
  return <Paper loading={isFetching && !data} text={data?.data?.content} error={error} onRetry={refetch} />;
}
