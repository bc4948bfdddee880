import { type ComponentProps, useState } from 'react';
import { Button } from '#/components/kit/Button';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { EndRow, RequestCard } from '#/features/company';
import { ApplicationForm } from './ApplicationForm';
import { APPLICATION_KEY, readStanding, type Standing, withdrawApplication } from './application';
import type { PartnerRoleInfo, SubBindApplication } from './partnerCalls';

/** Returns what the card says about the user's application, or about his master account. */
const cardOf = (standing: Standing): ComponentProps<typeof RequestCard> => {
  const t = I18n.t;
  const lines = [t('Partner.managerAccount')];
  if (standing.state === 'bound') {
    return { name: standing.master, lines, tone: 'success', status: t('Partner.approved') };
  }
  const { masterUserId: name, masterSuggestion: reason } = standing.application ?? {};
  if (standing.state === 'refused') {
    const notes = reason ? [labelled(t('Partner.rejectReason'), reason)] : [];
    return { name, lines, tone: 'danger', status: t('Partner.rejectedBy'), notes };
  }
  return { name, lines, tone: 'primary', status: t('Partner.applying'), notes: [t('Partner.applyingTip')] };
};

/**
 * Shows the state of the user's application to become a sub-account of a master account. He can withdraw it, or repeat
 * a refused one. Without an application, shows the form for one.
 */
export function OwnStanding({ account, roleInfo }: { account: string; roleInfo?: PartnerRoleInfo }) {
  const t = I18n.t;
  const query = useRead([APPLICATION_KEY, account], () => readStanding(roleInfo));
  /** The refused application that the user wants to repeat. */
  const [repeatedId, setRepeatedId] = useState<SubBindApplication['id']>();
  const withdrawing = useWrite(withdrawApplication, [APPLICATION_KEY], () =>
    toast.showCenterTips(t('Partner.cancelSuccess'), 2000),
  );
  /**
   * Shows the state of the user's application to become a sub-account, or the form for it if there is none or he
   * repeats a refused one.
   */
  const renderStanding = (standing: Standing) => {
    if (standing.state === 'none' || (standing.state === 'refused' && standing.application?.id === repeatedId)) {
      const master = standing.application?.masterUserId;
      return <ApplicationForm key={master} role={standing.role} posts={standing.posts} master={master} />;
    }
    return (
      <Screen
        refreshing={query.isRefetching}
        onRefresh={() => void query.refetch()}
        foot={
          standing.state === 'refused' ? (
            <Button type="primary" onPress={() => setRepeatedId(standing.application?.id)}>
              {t('Partner.reApply')}
            </Button>
          ) : undefined
        }
      >
        {query.error ? <StaleNotice error={query.error} onRetry={query.refetch} /> : null}
        <RequestCard {...cardOf(standing)} />
        {standing.state === 'waiting' ? (
          <EndRow
            text={t('Partner.cancelApply')}
            question={t('Partner.cancelApplyConfirm')}
            isBusy={withdrawing.isBusy}
            onEnd={withdrawing.run}
          />
        ) : null}
      </Screen>
    );
  };
  return (
    <ReadingScreen query={query} failure={t('Partner.failedToGetState')} loading={<Skeleton />}>
      {renderStanding}
    </ReadingScreen>
  );
}
