/*
 * A menu built from tables: every entry names a route, an icon and a title, and `Group` turns a
 * table into titled rows. A press goes through `open`, which records an event if the route has one
 * and then navigates. A new entry therefore needs only a line in a table, and a line in `events`
 * if it is to be counted.
 */
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Constant } from '#/core/constants/Constant';
import { navigate, type RouteName } from '#/core/navigation';
import { type EventRecord, eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

/**
 * The title is a text key, translated only when the row is drawn. The route is opened without
 * parameters, so it must be one that can do without them.
 */
type Entry = [route: RouteName, icon: string, title: string];

const films: Entry[] = [
  ['GuideVideo', 'play-circle', 'knowledge.guideVideoTitle'],
  ['TeachingVideo', 'videospeed', 'knowledge.teachingVideoTitle'],
];

const practice: Entry[] = [
  ['ProjectExperience', 'wangluoxiangmu', 'knowledge.createNetDemoTitle'],
  ['OvraDemo', 'cloud', 'knowledge.ovraDemoTitle'],
  ['SellPoint', 'starfill', 'knowledge.sellPointTitle'],
];

const reading: Entry[] = [
  ['Knowledge', 'library', 'knowledge.knowledgeBaseTitle'],
  ['Faq', 'wenti', 'Faq.commonQs'],
  ['FaqDeviceDeng', 'deng', 'Faq.lightTitle'],
  ['PoeIntroduction', 'gongdian', 'Poe.intro'],
];

/**
 * Shown only in the international version, unlike the other three groups.
 */
const community: Entry[] = [
  ['LearningTask', 'format-list-checks', 'knowledge.tasksTitle'],
  ['VideoList', 'play-box', 'knowledge.videosTitle'],
  ['FacebookList', 'account-group', 'knowledge.communityTitle'],
];

/**
 * Routes that are absent here are opened without being counted.
 */
const events: Partial<Record<RouteName, EventRecord<unknown>>> = {
  Knowledge: eventRecords.evClickKnowledge,
  ProjectExperience: eventRecords.evClickProjectLearn,
  SellPoint: eventRecords.evClickSellPoint,
};

/**
 * The event is recorded before the page changes.
 */
const open = (route: RouteName) => {
  const event = events[route];
  if (event) trackEvent(event);
  navigate(route);
};

/**
 * The route serves as the row's key, so it may appear only once within a group.
 */
const Group = ({ title, entries }: { title: string; entries: Entry[] }) => (
  <Rows title={I18n.t(title)}>
    {entries.map(([route, icon, name]) => (
      <Row key={route} icon={icon} title={I18n.t(name)} onPress={() => open(route)} />
    ))}
  </Rows>
);

/** All films, exercises and texts for learning. */
export default function MoreLearn() {
  useHeader({ title: I18n.t('knowledge.moreTitle') });
  return (
    <Screen>
      <Group title="knowledge.watch" entries={films} />
      <Group title="knowledge.try" entries={practice} />
      <Group title="knowledge.read" entries={reading} />
      {Constant.isIntlVersion() ? <Group title="knowledge.together" entries={community} /> : null}
    </Screen>
  );
}
