import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Preparation } from './Preparation';

/** The first step to a new project. */
export default function PrePareNet3({ route }: ScreenProps<'PrePareNet3'>) {
  const goOn = (isBridge: boolean) => {
    trackEvent(eventRecords.evClickReadyStart3);
    navigate('PrePareNetWifi3', { ...route.params, isBridge });
  };
  return <Preparation title={I18n.t('createNet3.addNewProject')} onReady={goOn} />;
}
