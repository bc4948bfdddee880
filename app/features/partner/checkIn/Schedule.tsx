import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { fill, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { commonDelay } from '#/core/helpers/time';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { useWhenInFront } from '#/core/inFront';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getPartnerUserRole } from '../accounts/partnerCalls';
import { type AttendanceLogEntry, KIT_KIND } from '../events/eventCalls';
import { CHECK_INS_KEY } from './checkIns';
import { NoEvent } from './NoEvent';
import { findCheckIn } from './sendAnswers';
import { useClosing } from './useClosing';

const ROLE_TIMEOUT_MS = 2000;

/** Shows that the user has checked in, to which event and when. */
function CheckedIn({ entry, onDone }: { entry: AttendanceLogEntry; onDone: () => void }) {
  const t = I18n.t;
  const zone = useSelector(({ app }: StoreState) => app.nimboAuth?.timeZone);
  return (
    <Screen scroll={false} foot={<Button onPress={onDone}>{t('Partner.done')}</Button>}>
      <Picture source={getImage(t('ScheduleEnImgPath.ScheduleEn_bg'))} style={[fill, styles.ground]} />
      <View style={styles.words}>
        <Iconfont name="chenggong" size={72} color={Colors.white} />
        <Text role="heading" style={styles.title}>
          {t('Workshop.checkSucceeded')}
        </Text>
        <Text style={styles.text}>{t('Workshop.cloudGood')}</Text>
        <Text style={styles.text}>
          {entry.theme}
          {'\n'}
          {formatTimezoneTime(entry.createTime, zone ?? '', 'String')}
        </Text>
      </View>
    </Screen>
  );
}

/**
 * Shows whether the user has checked in to an event. If he has just entered its code, the event's kind is given as
 * `type`. The page then opens the questions: answering them checks him in.
 */
export default function Schedule({ route }: ScreenProps<'Schedule'>) {
  const t = I18n.t;
  const { workshopCode = '', type: kind, refresh, onBack, roleInfo: givenRole } = route.params ?? {};
  useHeader({ title: t('Workshop.title') });
  useClosing(() => {
    refresh?.();
    // Closes the camera of the page below.
    onBack?.(false);
  });
  const [roleInfo, setRoleInfo] = useState(givenRole);
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const readRoleForQuestions = async () => {
    if (roleInfo?.userName) return roleInfo;
    if (kind === undefined) return {};
    // The role only saves some typing, so don't wait long for it.
    const answer = await Promise.race([getPartnerUserRole(), commonDelay(ROLE_TIMEOUT_MS)]);
    return answer?.data ?? {};
  };
  const query = useRead([CHECK_INS_KEY, account, workshopCode], async () => {
    const [entry, role] = await Promise.all([
      workshopCode ? findCheckIn(workshopCode) : undefined,
      readRoleForQuestions(),
    ]);
    return { entry, role };
  });
  // A check-in stays valid. An old answer without one doesn't count: the user may have checked in since.
  const data = query.data?.entry || !(query.isFetching || query.error) ? query.data : undefined;
  const openQuestions = () =>
    navigate(kind === KIT_KIND ? 'QuestionnaireTavrin' : 'Questionnaire', {
      workshopCode,
      type: kind,
      roleInfo: data?.role,
      setRoleInfo,
    });

  const hasOpenedQuestions = useRef(false);
  useWhenInFront(!!data && !data.entry && kind !== undefined, () => {
    if (hasOpenedQuestions.current) return;
    hasOpenedQuestions.current = true;
    openQuestions();
  });

  if (!workshopCode) return <NoEvent />;
  return (
    <ReadingScreen query={{ ...query, data }} failure={t('Workshop.logFailed')} loading={<Skeleton />}>
      {({ entry }) => {
        if (entry) return <CheckedIn entry={entry} onDone={() => back(route)} />;
        if (kind === undefined) return <NoEvent workshopCode={workshopCode} />;
        return (
          <Screen>
            <Empty
              icon="calendar"
              title={t('Workshop.notCheckedIn')}
              text={t('Workshop.notCheckedInNote')}
              action={t('Workshop.answerQuestions')}
              onAction={openQuestions}
            />
          </Screen>
        );
      }}
    </ReadingScreen>
  );
}

const styles = StyleSheet.create({
  ground: { aspectRatio: undefined, width: '100%', height: '100%' },
  words: { flex: 1, alignItems: 'center', justifyContent: 'flex-end', gap: space.m, padding: space.xl },
  title: { ...type.title, color: Colors.white, textAlign: 'center' },
  text: { ...type.text, color: Colors.white, textAlign: 'center' },
});
