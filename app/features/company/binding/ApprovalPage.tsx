import { Constant } from '#/core/constants/Constant';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { CallButton } from '../staff/ReachButton';
import { ContactForm } from './ContactForm';
import { RequestCard } from './RequestCard';
import { RequestPage } from './RequestPage';
import type { RequestKind } from './relations';

type Props = {
  route: { key: string };
  kind: RequestKind;
  placeholder: string;
  emptyFault: string;
  successText: string;
};

/**
 * Shows the user's request to join a company, or to have his own recognised as a distributor (`kind`). Another person
 * has to approve it: buttons call him (only in the Chinese edition) and withdraw the request. If the user has sent none
 * yet, shows the form for it.
 */
export function ApprovalPage({ route, kind, ...form }: Props) {
  const t = I18n.t;
  return (
    <RequestPage
      route={route}
      kind={kind}
      card={({ name, phone }) => (
        <RequestCard
          name={name}
          lines={[labelled(t('staffCompany.auther'), phone)]}
          tone="primary"
          status={t('staffCompany.authingTip1')}
          notes={[t('staffCompany.authingTip2')]}
        >
          {Constant.isIntlVersion() ? null : (
            <CallButton name={name} phone={phone} onCall={() => trackEvent(eventRecords.evCallAuther)} />
          )}
        </RequestCard>
      )}
      endAction={() => ({
        text: t('staffCompany.cancelAuth'),
        question: t('staffCompany.authCancelTip'),
        successText: t('staffCompany.cancelAuthSuccessTip'),
        event: eventRecords.evCancelAuth,
      })}
      form={
        <ContactForm
          route={route}
          kind={kind}
          label={t('staffCompany.auther')}
          sendLabel={t('staffCompany.sendAuth')}
          sendingLabel={t('staffCompany.sending')}
          event={eventRecords.evAuthRequest}
          {...form}
        />
      }
    />
  );
}
