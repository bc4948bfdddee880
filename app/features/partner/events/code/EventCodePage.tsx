import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { EventCode } from './EventCode';

/** The code of an event that has just been saved. */
export default function EventCodePage({ route }: ScreenProps<'QRCode' | 'WorkshopQRCode'>) {
  const { base64, typeName, workshopCode } = route.params ?? {};
  useHeader({ title: typeName || I18n.t('Workshop.workshop') });
  return <Screen>{base64 ? <EventCode {...{ workshopCode, base64 }} /> : null}</Screen>;
}
