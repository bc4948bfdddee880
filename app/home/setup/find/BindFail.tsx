import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Phrase } from '#/components/screen/Phrase';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { FamilyRouter } from './FamilyRouter';
import { ResetPage } from './ResetPage';

/** Tells the user that the router belongs to another account, and how to reset it. */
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
          <Phrase
            text="createNet.bindFail1"
            params={{ account: accountInfo }}
            marks={{ account: { color: Colors.primary5 } }}
          />
        </Text>
      </Card>
      <FamilyRouter />
    </ResetPage>
  );
}
