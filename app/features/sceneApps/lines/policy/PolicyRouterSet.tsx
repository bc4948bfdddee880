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

/** Chooses the Internet line for each part of the network. */
export default function PolicyRouterSet({ route }: Props) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader(headOf(route));
  const query = useRead(['policyPlan', network.lnid, route.key], () => readPolicyPlan(network));
  return (
    <ReadingScreen query={query} failure={t('PolicyRouterSet.notRead')}>
      {(plan) =>
        plan.lines.length < 2 && plan.segments.every(({ wanAlias }) => !wanAlias) ? (
          <Screen>
            <Empty
              icon="swap-horizontal"
              title={t('PolicyRouterSet.oneLine')}
              text={t('PolicyRouterSet.oneLineText')}
            />
          </Screen>
        ) : (
          <RoutesForm route={route} opened={plan} />
        )
      }
    </ReadingScreen>
  );
}

function RoutesForm({ route, opened }: { route: Props['route']; opened: PolicyPlan }) {
  const t = I18n.t;
  const { network, loadData } = route.params;
  const [{ segments, lines, gone }] = useState(opened);
  const [before] = useState(() => Object.fromEntries(segments.map(({ lanIp, wanAlias }) => [lanIp, wanAlias])));
  const [chosen, setChosen] = useState(before);
  const { base, noteTry } = useFormBaseline(chosen, before);
  const [asked, setAsked] = useState<Segment>();
  const changes = segments.flatMap((segment): RouteChange[] => {
    const alias = chosen[segment.lanIp];
    return alias === base[segment.lanIp] ? [] : [{ segment, line: lines.find((line) => line.alias === alias) }];
  });
  const [fault, setFault] = useState<string>();
  const save = useWrite(
    async () => {
      noteTry();
      const { left } = await changeRoutes(network, changes);
      if (left) loadData?.();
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
  const titles = [anyLine, ...lines.map(lineTitle)];
  const currentLine = asked && lines.find(({ alias }) => alias === chosen[asked.lanIp]);
  const lineOf = ({ lanIp }: Segment) => {
    const lineName = chosen[lanIp] || anyLine;
    return gone.includes(lineName) ? t('PolicyRouterSet.lineGone', { lineName }) : lineName;
  };
  return (
    <Screen
      isLocked={save.isBusy}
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
            value={lineOf(segment)}
            onPress={() => setAsked(segment)}
          />
        ))}
      </Rows>
      <ListPickerModal
        isOpen={!!asked}
        modalTitle={asked?.lanDesc || asked?.lanIp}
        initItem={currentLine ? lineTitle(currentLine) : asked && chosen[asked.lanIp] ? undefined : anyLine}
        dataList={titles}
        onCloseModal={(confirmed, choice) => {
          setAsked(undefined);
          if (!confirmed || !asked || !choice) return;
          setChosen({ ...chosen, [asked.lanIp]: lines[choice.scrollIndex - 1]?.alias ?? '' });
        }}
      />
    </Screen>
  );
}
