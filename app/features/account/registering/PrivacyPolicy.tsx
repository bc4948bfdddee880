import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getUserXy } from '#/services/cloud/agreements';
import { Paper } from './Paper';

export default function PrivacyPolicy() {
  useHeader({ title: I18n.t('userCenterIntl.privacyPolicy') });
  const { data, error, isFetching, refetch } = useRead(['privacyPolicy'], getUserXy);
  return <Paper loading={isFetching && !data} text={data?.yinsizhengce} error={error} onRetry={refetch} />;
}
