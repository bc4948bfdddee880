import { useHeader } from '#/components/header/useHeader';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { ContactForm } from './ContactForm';
import { ProviderPage } from './ProviderPage';
import { providerRequest } from './relations';

/**
 * A page of the Chinese edition where the user asks a service provider, by his phone number, to look after him, or sees
 * the one he has.
 */
export default function ServiceProvider({ route }: ScreenProps<'serviceProvider'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title || t('userBind.serviceProvider') });
  return (
    <ProviderPage
      route={route}
      form={
        <ContactForm
          route={route}
          kind={providerRequest}
          label={t('userBind.serviceProvider')}
          help={t('staffCompany.installSuccessTips')}
          placeholder={t('staffCompany.preInstallTips')}
          emptyFault={t('userBind.noPhone')}
          sendLabel={t('userBind.send')}
          sendingLabel={t('userBind.sending')}
          successText={t('userBind.bindSuccessTip')}
          event={eventRecords.evBindApply}
        />
      }
    />
  );
}
