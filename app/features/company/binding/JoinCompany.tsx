/*
 * Sets the header and hands `joinRequest` with its texts to `ApprovalPage`, so that the page
 * reads, sends and ends the request through that kind's functions.
 */
import { useHeader } from '#/components/header/useHeader';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ApprovalPage } from './ApprovalPage';
import { joinRequest } from './relations';

/** Asks the manager of a company to add the user to it. */
export default function JoinCompany({ route }: ScreenProps<'JoinCompany'>) {
  const t = I18n.t;
  // With `||`, an empty title in the route also gives way to the default.
  useHeader({ title: route.params?.title || t('Partner.companyManage') });
  return (
    <ApprovalPage
      route={route}
      kind={joinRequest}
      placeholder={t('staffCompany.bossEmail')}
      emptyFault={t('staffCompany.inputEmailofBoss')}
      successText={t('staffCompany.bindBossSuccess')}
    />
  );
}
