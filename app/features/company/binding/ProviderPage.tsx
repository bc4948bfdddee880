import type { ReactNode } from 'react';
import { Constant } from '#/core/constants/Constant';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { CallButton } from '../staff/ReachButton';
import { RequestCard } from './RequestCard';
import { type EndAction, RequestPage } from './RequestPage';
import { providerRequest, type Relation } from './relations';

/**
 * Returns the texts of the button that ends the relation to the user's service provider, or that withdraws the request
 * if he hasn't accepted it yet.
 */
const endAction = ({ state, name, phone }: Relation): EndAction => {
  const t = I18n.t;
  if (state === 'bound') {
    return {
      text: t('userBind.unBind'),
      question: t(name && name !== phone ? 'userBind.unBindTip' : 'userBind.unBindNameless', { name, phone }),
      successText: t('userBind.unBindSuccessTip'),
      event: eventRecords.evUnBind,
    };
  }
  return {
    text: t('userBind.noBind'),
    question: t('userBind.bindCancelTip'),
    successText: t('userBind.cancelBindSuccessTip'),
    event: eventRecords.evCancelBind,
  };
};

/** Shows the user's service provider, or the person whom he has asked to become it. */
function ProviderCard({ state, name, company, phone }: Relation) {
  const t = I18n.t;
  const isBound = state === 'bound';
  const isIntl = Constant.isIntlVersion();
  return (
    <RequestCard
      name={name}
      lines={[company, phone].filter((line) => line !== name)}
      tone={isBound ? 'success' : 'primary'}
      status={t(isBound ? 'userBind.bound' : 'userBind.sendSuccess')}
      notes={isIntl && !isBound ? [t('staffCompany.authingTip2')] : []}
    >
      {isBound && !isIntl ? (
        <CallButton name={name} phone={phone} onCall={() => trackEvent(eventRecords.evCallServiceProvider)} />
      ) : null}
    </RequestCard>
  );
}

/** Shows the service provider that looks after the user, or the form to ask one. */
export const ProviderPage = ({ route, form }: { route: { key: string }; form: ReactNode }) => (
  <RequestPage
    route={route}
    kind={providerRequest}
    card={(relation) => <ProviderCard {...relation} />}
    endAction={endAction}
    form={form}
  />
);
