import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { clipboard } from '#/platform/clipboard';
import { route } from '#/services/cloud/cloudCall';
import { getWebPages } from '#/services/cloud/webPages';
import { KIT_KIND, type WorkshopSchedule } from '../eventCalls';

type Props = {
  event: WorkshopSchedule;
  visitors?: number;
  registered?: number;
  /** Whether it says how many have registered. */
  showsRegistered: boolean;
  onPressStatistics: (list: 'enrolment' | 'attendance') => void;
};

/**
 * Says how many people came to an event and how many have registered; a press shows who they are. Two more rows copy
 * the links of the web pages where visitors sign up and answer a survey.
 */
export function EventPages({
  event: { workshopCode, activityType },
  visitors,
  registered,
  showsRegistered,
  onPressStatistics,
}: Props) {
  const t = I18n.t;
  const site = getWebPages().partnerSite;
  const pages = {
    signUpLink: route`/admin/workshop/workshopLandingPagePrivate?workshopCode=${workshopCode}`,
    surveyLink: route`/admin/workshop/surveyQuestion?workshopCode=${workshopCode}&type=${activityType}`,
  };
  const copy = async (path: string) => {
    await clipboard.setString(site + path);
    toast.showCenterTips(t('Workshop.copySuccess'));
  };
  return (
    <Rows>
      <Row title={t('Workshop.title')} value={visitors ?? '–'} onPress={() => onPressStatistics('attendance')} />
      {showsRegistered ? (
        <Row
          title={t('Workshop.enrollment')}
          value={registered ?? '–'}
          // The page with the people lists only the visitors of an event where branded kits are handed out.
          onPress={activityType === KIT_KIND ? undefined : () => onPressStatistics('enrolment')}
        />
      ) : null}
      {(['signUpLink', 'surveyLink'] as const).map((name) => (
        <Row
          key={name}
          title={t(`Workshop.${name}`)}
          value={t('Workshop.copy')}
          arrow={false}
          onPress={() => void copy(pages[name])}
        />
      ))}
    </Rows>
  );
}
