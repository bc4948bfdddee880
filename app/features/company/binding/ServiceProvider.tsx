import { useHeader } from '#/components/header/useHeader';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { ContactForm } from './ContactForm';
import { ProviderPage } from './ProviderPage';
import { providing } from './relations';

/** In the domestic edition, the user finds a service provider by his phone number. */
export default function ServiceProvider({ route }: ScreenProps<'serviceProvider'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title || t('userBind.serviceProvider') });
  return (
    <ProviderPage
      route={route}
      form={
        <ContactForm
          route={route}
          kind={providing}
          label={t('userBind.serviceProvider')}
          help={t('staffCompany.installSuccessTips')}
          placeholder={t('staffCompany.preInstallTips')}
          missing={t('userBind.noPhone')}
          send={t('userBind.send')}
          sending={t('userBind.sending')}
          done={t('userBind.bindSuccessTip')}
          event={eventRecords.evBindApply}
        />
      }
    />
  );
}
