import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Tabs } from '#/components/screen/Tabs';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { toast } from '#/core/helpers/toast';
import { navigate, type Routes, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { demandList } from '#/services/cloud/cloudCall';
import { failsWith } from '../../failsWith';
import { getEnrollmentCode, KIT_KIND, ownAccount, sendUserListByEmail } from '../eventCalls';
import { timeText } from '../eventTimes';
import { useKinds } from '../kinds';
import { EVENTS_KEY } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { EventHead } from './EventHead';
import { NoEventChosen } from './NoEventChosen';
import { PeopleList } from './PeopleList';
import { useAttendance } from './useAttendance';

type Params = NonNullable<Routes['ScheduleStatistics']>;
type Tab = 'overview' | 'enrolment' | 'attendance';

const SHOWN_CODE_LENGTH = 14;

/** Reads the registrations for an event, if the user may see them. */
const useEnrolments = (workshopCode: string, isAllowed: boolean) =>
  useRead([EVENTS_KEY, 'enrolments', workshopCode, `${isAllowed}`], async () => {
    if (!isAllowed) return { list: [], count: 0 };
    const { data, count = 0 } = await ensureSuccess(getEnrollmentCode(workshopCode));
    return { list: demandList(data), count };
  });

/** Lists an event's visitors and registrations. */
export default function ScheduleStatistics({ route: { params } }: ScreenProps<'ScheduleStatistics'>) {
  useHeader({ title: I18n.t('Workshop.title') });
  return params?.workshopCode ? <Statistics key={params.workshopCode} {...params} /> : <NoEventChosen />;
}

/**
 * Shows an event in tabs: how many people have registered and come, and who they are. The organiser can have the
 * registrations sent to him by e-mail, and report how the event went; others only read. The registrations are left out
 * if the event isn't published, if its organiser has no right to publish, or if branded kits are handed out there.
 */
function Statistics({ workshopCode, list, item, vadUserId, isPublish, hasRightsToPublic, ...params }: Params) {
  const t = I18n.t;
  /** It is another organiser's event. Whether he may publish isn't known here, but he could publish this one. */
  const isReadOnly = !!params.vadWorkshopList;
  const isKit = item?.activityType === KIT_KIND;
  const hasEnrolments = !isKit && !!isPublish && (!!hasRightsToPublic || isReadOnly);
  const [tab, setTab] = useState<Tab>(() => {
    if (isKit) return 'attendance';
    if (list === 'enrolment' && !hasEnrolments) return 'overview';
    return list ?? 'overview';
  });
  const kinds = useKinds(params.scheduleType);
  const attendance = useAttendance(vadUserId || ownAccount(), workshopCode);
  const enrolments = useEnrolments(workshopCode, hasEnrolments);
  const visitors = attendance.data?.count;
  const mailing = useWrite(
    () =>
      failsWith(
        'Workshop.sendEmialFailed',
        writeAndVerify(() => ensureSuccess(sendUserListByEmail(workshopCode))),
      ),
    [],
    () => toast.showCenterTips(t('Workshop.sendEmailSuccess')),
  );
  const tabs: { value: Tab; label: string }[] = [
    ...(isKit ? [] : [{ value: 'overview' as const, label: t('devDetailIntl.overview') }]),
    ...(hasEnrolments ? [{ value: 'enrolment' as const, label: t('Workshop.enrollment') }] : []),
    { value: 'attendance', label: t('Workshop.title') },
  ];
  return (
    <SignedInScreen
      scroll={tab === 'overview'}
      top={
        <>
          {item ? <EventHead event={item} kinds={kinds ?? []} visitors={visitors} /> : null}
          <Tabs value={tab} onChange={setTab} tabs={tabs} />
        </>
      }
    >
      {tab === 'overview' ? (
        <Rows>
          {hasEnrolments ? (
            <Row title={t('Workshop.enrollment')} value={enrolments.data?.count} onPress={() => setTab('enrolment')} />
          ) : null}
          <Row title={t('Workshop.title')} value={visitors} onPress={() => setTab('attendance')} />
        </Rows>
      ) : null}
      {tab === 'enrolment' ? (
        <PeopleList
          title={t('Workshop.enrollment')}
          query={{ ...enrolments, data: enrolments.data?.list }}
          failure={t('Workshop.enrolmentsNotRead')}
          empty={t('Workshop.noEnrolments')}
          idOf={({ email: mail }) => mail}
          linesOf={({ email: mail, createTime, name: company, phone }) => [
            mail,
            timeText(createTime),
            labelled(t('RegisterIntl.company'), company),
            labelled(t('RegisterIntl.mobile'), phone),
          ]}
          action={
            isReadOnly || !enrolments.data?.list.length
              ? undefined
              : { title: t('Workshop.sendUserByEmail'), disabled: mailing.isBusy, onPress: mailing.run }
          }
        />
      ) : null}
      {tab === 'attendance' ? (
        <PeopleList
          title={t('Workshop.title')}
          query={{ ...attendance, data: attendance.data?.list }}
          failure={t('Workshop.visitorsNotRead')}
          empty={t('Workshop.noVisitors')}
          idOf={({ userId }) => userId}
          linesOf={({ userId, punchTime, couponCode }) => [
            userId,
            timeText(punchTime),
            ...(couponCode ? [labelled(t('Workshop.couponCode'), couponCode.slice(0, SHOWN_CODE_LENGTH))] : []),
          ]}
          action={
            isReadOnly
              ? undefined
              : { title: t('Workshop.uploadInfo'), onPress: () => navigate('EditAttendance', { workshopCode }) }
          }
          onEnd={attendance.readOn}
          end={attendance.isLoadingMore ? <ActivityIndicator /> : null}
        />
      ) : null}
    </SignedInScreen>
  );
}
