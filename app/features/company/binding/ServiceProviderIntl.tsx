import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { DistributorForm } from './DistributorForm';
import { ProviderPage } from './ProviderPage';

/** In the international edition, the user's service provider is a contact at one of his country's distributors. */
export default function ServiceProviderIntl({ route }: ScreenProps<'serviceProvider' | 'serviceProviderIntl2'>) {
  const [isChoosing, setChoosing] = useState(false);
  const title = isChoosing ? 'userBind.addContact' : 'userBind.serviceProvider';
  useHeader({ title: route.params?.title || I18n.t(title) });
  return <ProviderPage route={route} form={<DistributorForm route={route} onShown={setChoosing} />} />;
}
