/*
 * Lets the user compose a load-balancing group and save it through `saveGroup`. The default export
 * reads the devices, turns them into access points with `accessPointsFor` and shows `Editor` once
 * there is at least one; until then `NoPoints` shows loading, failure or an empty list. `Editor`
 * keeps the name, the figures and the chosen serial numbers in separate states and derives errors
 * and the changed mark from them on each render. Nothing is written until "Save" is pressed with
 * no error left, and a finished write leads back to the previous screen.
 */
import { useMemo, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { checkLoadBalanceName } from '#/model/validators';
import type { BalanceGroup } from '#/services/cloud/loadBalance';
import { type AccessPoint, accessPointsFor, readDevices } from './accessPoints';
import { balanceGroupsKey, saveGroup } from './balanceGroups';
import { BY_CLIENTS, type FigureName, FLOW, figureFaultsOf, figuresFor, membersRange } from './groupRules';
import { MemberPicker } from './MemberPicker';

type Props = ScreenProps<'StaLoadBalanceAdd'>;

const words = (key: string) => I18n.t(`StaLoadBalance.${key}`);

/**
 * Both `NoPoints` and `Editor` take their header from here, so the title stays the same when
 * loading ends and one replaces the other.
 */
const headOf = ({ isEdit, loadbalance }: Props['route']['params']) => ({
  title: words(isEdit ? 'editGroup' : 'addGroup'),
  subtitle: isEdit ? loadbalance?.groupName : undefined,
});

/** Adds or edits a group: what it balances by, its thresholds and its access points. */
export default function StaLoadBalanceAdd({ route }: Props) {
  const { network, fromNimbo, isEdit, balanceList, loadbalance } = route.params;
  const query = useRead(['balancePoints', network.lnid, `${fromNimbo}`], () => readDevices({ network, fromNimbo }));
  const devices = query.data?.deviceList;
  // Undefined `devices` become an empty list here, which for an edited group still gives one point
  // per member. That is why the test below checks `devices` as well as the number of points:
  // otherwise the form would open during loading with every member marked as missing.
  const points = useMemo(
    () => accessPointsFor(devices ?? [], balanceList, isEdit ? loadbalance : undefined, fromNimbo),
    [devices, balanceList, isEdit, loadbalance, fromNimbo],
  );
  if (devices && points.length) return <Editor route={route} points={points} />;
  return <NoPoints route={route} query={query} />;
}

function NoPoints({ route, query }: Pick<Props, 'route'> & { query: ReturnType<typeof useRead<object>> }) {
  useHeader(headOf(route.params));
  return (
    <Screen>
      <Reading query={query} failure={words('loadingApInfoFail')}>
        {() => <Empty icon="ap" title={words('loadingApInfoNofound')} text={words('noPointsText')} />}
      </Reading>
    </Screen>
  );
}

/**
 * The order of the fields on the form. Each name is also the key into `figures` and `figureFaults`
 * and the stem of the text keys: by flow, `startThr` takes its help from "startThrFlowHelp", while
 * `accessDenial` uses "accessDenialHelp" in both modes.
 */
const figureNames: FigureName[] = ['startThr', 'abs', 'accessDenial'];

/**
 * Shows the form for a new or an existing group of access points that share their clients: its name, what it balances
 * by, its thresholds and its access points.
 */
function Editor({ route, points }: Pick<Props, 'route'> & { points: AccessPoint[] }) {
  const { network, fromNimbo, isEdit, balanceList, loadbalance } = route.params;
  // Undefined means "add" everywhere below, even if the route brought a `loadbalance` without
  // `isEdit`.
  const before = isEdit ? loadbalance : undefined;
  const [typedName, setName] = useState('');
  // An existing group keeps its name, because `saveGroup` finds the group to change by it. A typed
  // name is trimmed before it is checked, compared and saved.
  const groupName = before?.groupName ?? typedName.trim();
  // The ref holds one object for as long as the form is mounted. If a save fails and the user
  // presses "Save" again, `saveGroup` gets the same progress and can tell what the earlier attempt
  // may have left behind. A new object on each render would lose that.
  const progress = useRef<ChangeProgress>({}).current;
  // Only these four fields go into the state, so the comparison of forms isn't affected by others.
  // Choosing another mode replaces all four with `figuresFor(mode)`; thresholds typed for the
  // previous mode are dropped.
  const [figures, setFigures] = useState(() => {
    const { mode, startThr, abs, accessDenial } = before ?? figuresFor(BY_CLIENTS);
    return { mode, startThr, abs, accessDenial };
  });
  const [chosenSns, setChosenSns] = useState(() => (before?.deviceList ?? []).map(({ devSN }) => devSN));
  // The raw `typedName` is compared, so even a typed space counts as a change. The order of
  // `chosenSns` counts too.
  const form = JSON.stringify([typedName, figures, chosenSns]);
  // `useState` keeps the value of the first render and ignores later ones, which makes it the
  // starting point for the comparison.
  const [firstForm] = useState(form);
  useHeader({ ...headOf(route.params), onBack: useWayBack(route, form !== firstForm) });
  const [isPicking, setPicking] = useState(false);
  /** The user has pressed "Save". Errors are shown only from then on. */
  const [hasTried, setHasTried] = useState(false);

  // Compares with the list that the route brought, which may be out of date. `saveGroup` reads the
  // groups again before it adds one.
  const isTaken = !before && balanceList.some((group) => group.groupName === groupName);
  const nameError = before ? '' : checkLoadBalanceName(groupName) || (isTaken ? words('groupNameExist') : '');
  const figureFaults = figureFaultsOf(figures);
  const { least, most } = membersRange;
  // Both limits are inclusive: exactly `least` or `most` members are accepted.
  const membersError = chosenSns.length < least || chosenSns.length > most ? words('apNumberRnage') : '';

  const save = useWrite(
    () => {
      trackEvent(eventRecords.evApLBSave, { mode: figures.mode }, { network, fromNimbo });
      const { mode, startThr, abs, accessDenial } = figures;
      // The list is built from `points`, so it follows their order and not the order of choosing,
      // and each MAC address is in the notation of the group's members. Members that the network
      // no longer reports have a point too, so they stay in the group until they are deselected.
      const deviceList = points
        .filter(({ serialNumber }) => chosenSns.includes(serialNumber))
        .map(({ serialNumber, mac }) => ({ devSN: serialNumber, devMac: mac }));
      const group: BalanceGroup = { groupName, mode, startThr, abs, deviceList, accessDenial };
      return saveGroup({ network, fromNimbo }, group, before, progress);
    },
    balanceGroupsKey(network),
    () => back(route),
  );
  // `hasTried` is set even if the save is refused, since that is what makes the errors appear. The
  // checks use the errors of the current render, which were worked out whether or not they were
  // visible.
  const onSave = () => {
    setHasTried(true);
    if (!nameError && !Object.keys(figureFaults).length && !membersError) save.run();
  };
  // Any mode other than `FLOW` is shown as balancing by clients.
  const isFlow = figures.mode === FLOW;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      {isFlow ? null : <Notice tone="primary" icon="lightbulb" text={words('staModeTips')} />}
      <Card>
        {before ? null : (
          <Field label={words('groupName')} required error={hasTried ? nameError : undefined}>
            <Input value={typedName} onChangeText={setName} maxLength={32} />
          </Field>
        )}
        <Field label={words('balanceBy')}>
          <Segments
            options={[
              { value: BY_CLIENTS, label: words('loadBySta') },
              { value: FLOW, label: words('loadByFlow') },
            ]}
            value={isFlow ? FLOW : BY_CLIENTS}
            onChange={(mode) => setFigures(figuresFor(mode))}
          />
        </Field>
        {figureNames.map((field) => (
          <Field
            key={field}
            label={words(field)}
            help={words(`${field}${isFlow && field !== 'accessDenial' ? 'Flow' : ''}Help`)}
            error={hasTried ? figureFaults[field] : undefined}
          >
            <Input
              value={`${figures[field]}`}
              onChangeText={(text) => setFigures({ ...figures, [field]: text })}
              keyboardType="number-pad"
              maxLength={6}
            />
          </Field>
        ))}
      </Card>
      <Rows>
        <Row
          title={words('apMembers')}
          value={chosenSns.length}
          note={
            hasTried && membersError ? (
              <Text role="alert" style={styles.error}>
                {membersError}
              </Text>
            ) : (
              words('membersHelp')
            )
          }
          onPress={() => setPicking(true)}
        />
      </Rows>
      <MemberPicker
        isOpen={isPicking}
        onClose={() => setPicking(false)}
        points={points}
        ownName={before?.groupName ?? ''}
        chosenSns={chosenSns}
        onChange={setChosenSns}
      />
      <LoadingModal visible={save.isBusy} txt={words('sendCofigLoading')} />
    </Screen>
  );
}

const styles = StyleSheet.create({ error: { ...type.note, color: Colors.danger5 } });
