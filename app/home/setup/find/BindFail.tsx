import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { ResetPage } from './ResetPage';

/** The router belongs to another account. */
export default function BindFail({ route }: ScreenProps<'BindFail'>) {
  const t = I18n.t;
  const { accountInfo, networkData } = route.params;
  const onDone = () =>
    trackEvent(eventRecords.evClickNwBindFailBtn, undefined, {
      network: networkData,
      mainDevice: networkData.masterList?.[0],
    });
  return (
    <ResetPage title={t('createNet.bindFail')} heading={t('createNet.resetFactory')} onDone={onDone}>
      <Card>
        <Text style={type.text}>
          {t('createNet.bindFail1')} <Text style={{ color: Colors.primary5 }}>{accountInfo}</Text> {t('createNet.bind')}
        </Text>
      </Card>
    </ResetPage>
  );
}
