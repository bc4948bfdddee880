import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { CountsNotice, refetchFailed } from '../attendance/CountsNotice';
import { useKitVisitorsToday } from '../attendance/useAttendance';
import { ownAccount } from '../eventCalls';
import { readCode } from '../form/saveEvent';
import { EVENTS_KEY, useEvents } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { EventCode } from './EventCode';

/**
 * Shows the QR code of the latest event at which the user hands out branded kits, and how many visitors came today.
 * Visitors check in with it. If he has no such event yet, he can create one.
 */
export default function QRCodeTavrin() {
  const t = I18n.t;
  const account = ownAccount();
  useHeader({ title: t('Workshop.tavrin') });
  const events = useEvents(account, 'tavrin');
  const [latestEvent] = [...(events.data?.list ?? [])].sort(
    (event, otherEvent) => otherEvent.releaseTime - event.releaseTime,
  );
  const code = useRead([EVENTS_KEY, 'code', latestEvent?.workshopCode ?? ''], async () =>
    latestEvent ? readCode(latestEvent.workshopCode) : { workshopCode: '', base64: '' },
  );
  const visitorsToday = useKitVisitorsToday(account);
  const create = () => navigate('EditTavrin', { edit: false, item: undefined });
  return (
    <SignedInScreen>
      <Reading
        query={events}
        failure={t('Workshop.workshopListError')}
        isEmpty={({ list }) => !list.length}
        empty={
          <Empty
            icon="qrcode"
            title={t('Workshop.noTavrin')}
            text={t('Workshop.noTavrinNote')}
            action={t('Workshop.newTavrin')}
            onAction={create}
          />
        }
      >
        {({ list }) => (
          <>
            <EventCode workshopCode={latestEvent?.workshopCode} base64={code.data?.base64}>
              {code.error && !code.isFetching ? (
                <>
                  <Text style={styles.fault}>{reasonOf(code.error)}</Text>
                  <Button onPress={() => refetchFailed([code, visitorsToday])}>{t('common.retry')}</Button>
                </>
              ) : null}
            </EventCode>
            <Rows>
              <Row
                title={t('Workshop.tavrinTodayAttend')}
                value={visitorsToday.data?.count ?? (visitorsToday.isFetching ? undefined : '–')}
                onPress={() => navigate('ScheduleStatisticsTavrin')}
              />
              <Row title={t('Workshop.allTavrin')} value={list.length} onPress={() => navigate('TavrinList')} />
            </Rows>
            <CountsNotice counts={[visitorsToday]} others={[code]} />
          </>
        )}
      </Reading>
    </SignedInScreen>
  );
}

const styles = StyleSheet.create({ fault: { ...type.text, textAlign: 'center' } });
