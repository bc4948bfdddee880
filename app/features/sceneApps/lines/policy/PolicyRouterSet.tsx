import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Empty } from '#/components/screen/Empty';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { SaveFoot } from '#/features/netSettings';
import { lineTitle } from '../internetLines';
import {
  changeRoutes,
  type PolicyPlan,
  policyRoutesKey,
  type RouteChange,
  readPolicyPlan,
  type Segment,
} from './policyRoutes';

type Props = ScreenProps<'PolicyRouterSet'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('PolicyRouterSet.title'),
  subtitle: params.network.networkName,
});

const hasChoice = ({ lines, segments }: PolicyPlan) => lines.length > 1 || segments.some(({ wanAlias }) => wanAlias);

/**
 * Lets the user choose which Internet line each part of the network uses. Says that there is nothing to choose if the
 * network has only one line.
 */
export default function PolicyRouterSet({ route }: Props) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader(headOf(route));
  const query = useRead(['policyPlan', network.lnid, route.key], () => readPolicyPlan(network));
  return (
    <ReadingScreen query={query} failure={t('PolicyRouterSet.notRead')}>
      {(plan) =>
        hasChoice(plan) ? (
          <RoutesForm route={route} plan={plan} />
        ) : (
          <Screen>
            <Empty
              icon="swap-horizontal"
              title={t('PolicyRouterSet.oneLine')}
              text={t('PolicyRouterSet.oneLineText')}
            />
          </Screen>
        )
      }
    </ReadingScreen>
  );
}

/**
 * Lists the parts of the network, each with its Internet line. A press on a part lets the user choose another line, or
 * any. Only changed parts are saved. The form keeps the plan with which it was opened.
 */
function RoutesForm({ route, plan }: { route: Props['route']; plan: PolicyPlan }) {
  const t = I18n.t;
  const { network, loadData } = route.params;
  const [{ segments, lines, missingLines }] = useState(plan);
  /** The short name of each part's line, by the part's address. */
  const [linesBefore] = useState(() => Object.fromEntries(segments.map(({ lanIp, wanAlias }) => [lanIp, wanAlias])));
  const [chosenLines, setChosenLines] = useState(linesBefore);
  const { base, noteTry } = useFormBaseline(chosenLines, linesBefore);
  const [openedSegment, setOpenedSegment] = useState<Segment>();
  const findChosenLine = ({ lanIp }: Segment) => lines.find(({ alias }) => alias === chosenLines[lanIp]);
  const changes: RouteChange[] = segments
    .filter(({ lanIp }) => chosenLines[lanIp] !== base[lanIp])
    .map((segment) => ({ segment, line: findChosenLine(segment) }));
  const [fault, setFault] = useState<string>();
  const save = useWrite(
    async () => {
      noteTry();
      const { routeCount } = await changeRoutes(network, changes);
      if (routeCount) loadData?.();
    },
    policyRoutesKey(network),
    () => {
      toast.success(t('common.saveConfigOk'));
      back(route);
    },
    { name: `policy routes ${network.lnid}`, setFault },
  );
  const lookOnly = lookOnlyNote(network);
  useHeader({ ...headOf(route), onBack: useWayBack(route, changes.length > 0 && !lookOnly && !save.isBusy) });
  const anyLine = t('PolicyRouterSet.anyLine');
  const lineNameOf = ({ lanIp }: Segment) => {
    const lineName = chosenLines[lanIp] || anyLine;
    return missingLines.includes(lineName) ? t('PolicyRouterSet.lineGone', { lineName }) : lineName;
  };
  /** Returns the entry of the list that is marked at first. A line that no longer exists isn't in the list. */
  const listEntryOf = (segment: Segment) => {
    const line = findChosenLine(segment);
    if (line) return lineTitle(line);
    return chosenLines[segment.lanIp] ? undefined : anyLine;
  };
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? <SaveFoot fault={fault} isBusy={save.isBusy} disabled={!changes.length} onSave={() => save.run()} />
      }
    >
      <Text style={type.text}>{t('PolicyRouterSet.tip')}</Text>
      <Rows>
        {segments.map((segment) => (
          <Row
            key={segment.lanIp}
            title={segment.lanDesc || segment.lanIp}
            note={`${segment.lanIp}/${cacuNetMaskNum(segment.lanMask)}`}
            value={lineNameOf(segment)}
            onPress={() => setOpenedSegment(segment)}
          />
        ))}
      </Rows>
      <ListPickerModal
        isOpen={!!openedSegment}
        modalTitle={openedSegment?.lanDesc || openedSegment?.lanIp}
        initItem={openedSegment ? listEntryOf(openedSegment) : anyLine}
        dataList={[anyLine, ...lines.map(lineTitle)]}
        onCloseModal={(isConfirmed, choice) => {
          setOpenedSegment(undefined);
          if (!isConfirmed || !openedSegment || !choice) return;
          const chosenLine = lines[choice.scrollIndex - 1];
          setChosenLines({ ...chosenLines, [openedSegment.lanIp]: chosenLine?.alias ?? '' });
        }}
      />
    </Screen>
  );
}
