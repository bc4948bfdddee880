/*
 * Leads the user from choosing ports through a running cable test to its results. Which view is
 * drawn follows from `isPicking`, `test.isBusy`, and whether `cables` or `fault` is set.
 * `askToTest` asks for consent, then `startTest` clears the old results, starts the countdown and
 * hands the testable ports to `useCableTest`. That hook is given the setters of `cables` and
 * `fault`, and the rows are drawn from `cables` through `cableOf`.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { PortLegend } from '#/components/picture/PortLegend';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type ShownSlot, SwitchPortPicker } from '#/components/switch/PortPickers';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { formateSwitchPortInfo, type ShownPort, type ShownSocket } from '#/model/switch/panelRows';
import { placeOf } from '#/model/switch/portPlace';
import { isMediumInUse } from '#/model/switch/portState';
import { isPort, type PanelSocket } from '#/services/switch/SwitchPort';
import { CableBadge } from './CableBadge';
import { isFibre, toShownPort } from './shownPort';
import { type Cables, cableOf, canTest, timeFor } from './testCables';
import { useCableTest } from './useCableTest';

const legend = [
  { state: 'fast', key: 'devDetail.fast' },
  { state: 'slow', key: 'devDetail.slower' },
  { state: 'free', key: 'switch.portFree' },
  { state: 'off', key: 'switch.portOff' },
] as const;

type PickerProps = {
  params: ScreenProps<'DevDetailCable'>['route']['params'];
  chosenNumbers: number[];
  /**
   * Gets the whole new choice, not just the port that was pressed.
   */
  onChoose: (numbers: number[]) => void;
};

/**
 * Lets the user choose on a picture of the switch which cables to test. The uplink can't be tested, because the test
 * cuts links, nor can fibres. `chosenNumbers`: the numbers of the chosen ports.
 */
function PortPicker({ params, chosenNumbers, onChoose }: PickerProps) {
  const t = I18n.t;
  const { item, portList, fromNimbo, isLoq } = params;
  const [lastPort, setLastPort] = useState<ShownPort>();
  const press = (port: ShownPort) => {
    // A port for copper or fibre is drawn as two. Only the one in use has a cable.
    if (!isMediumInUse(port)) return;
    if (port.uplink) return toast.showCenterTips(t('switch.uplinkNoCheck'));
    if (isFibre(port)) return toast.showCenterTips(t('switch.FiberNoSupportCheck'));
    setLastPort(port);
    // A press adds the port or takes it out again: with 1 and 2 chosen, pressing 2 leaves 1, and
    // pressing 3 gives 1, 2 and 3.
    const otherNumbers = chosenNumbers.filter((number) => number !== port.port);
    onChoose(chosenNumbers.includes(port.port) ? otherNumbers : [...otherNumbers, port.port]);
  };
  const withMark = (socket: ShownSocket): ShownSocket => {
    // The picture also has sockets that aren't ports. They have nothing to mark and pass through
    // unchanged.
    if (!isPort(socket as PanelSocket)) return socket;
    const port = socket as ShownPort;
    // The number alone doesn't decide: a fibre gets no mark even if its number is among the chosen
    // ones.
    return { ...port, isCheck: chosenNumbers.includes(port.port) && !isFibre(port) };
  };
  const markedSlots = portList.map((slot): ShownSlot => {
    const options = { device: item, fromNimbo, isLoq, slotStatus: slot.status };
    return { ...slot, data: formateSwitchPortInfo(slot.data, options).portArr.map((row) => row.map(withMark)) };
  });
  return (
    <>
      <Notice tone="primary" text={t('switch.lineTestTip1')} />
      <SwitchPortPicker
        slots={markedSlots}
        selAlias={press}
        selNewPort={lastPort}
        fromNimbo={fromNimbo}
        titleText={t('switch.portSele')}
        tags={t('switch.selectPorts', { portNum: chosenNumbers.length })}
      />
      <Card title={t('devDetail.portState')}>
        <PortLegend entries={legend.map(({ state, key }) => ({ state, text: t(key) }))} />
      </Card>
    </>
  );
}

/**
 * Tests the cables of a switch, and shows for each port what was found. On a smart switch (`isLoq`) all are tested at
 * once; on a managed one the user chooses the ports first. He has to confirm the test, which cuts links for a moment.
 */
export default function DevDetailCable({ route }: ScreenProps<'DevDetailCable'>) {
  const t = I18n.t;
  const { item, portListArr, isLoq, title } = route.params;
  useHeader({ title: title || t('switch.lineCheck'), subtitle: getDeviceName(item) });
  // Worked out once, when the screen opens, so the rows stay the same while it is open. Uplinks
  // are dropped here, which keeps them out of the test on a smart switch too, where nobody chooses
  // ports.
  const [ports] = useState(() =>
    portListArr.map((port) => toShownPort(port, route.params)).filter(({ uplink }) => !uplink),
  );
  const [chosenNumbers, setChosenNumbers] = useState<number[]>([]);
  const [isPicking, setPicking] = useState(!isLoq);
  // Undefined as long as there are no results. An empty map does count as a result: the test is
  // over, though no port could be tested.
  const [cables, setCables] = useState<Cables>();
  // Follows the order of `ports`, not the order in which the user pressed them.
  const testedPorts = isLoq ? ports : ports.filter((port) => chosenNumbers.includes(port.port) && !isFibre(port));

  const [fault, setFault] = useState<string>();
  const test = useCableTest(route.params, setCables, setFault);
  const { secondsLeft, start } = useCountdown(timeFor(testedPorts));
  /** Starts the test, and shows its progress in place of the picture. Ports that can't be tested only show why. */
  const startTest = () => {
    // Cleared first, so that the results of an earlier test don't stand beside the ports while the
    // new one runs.
    setCables(undefined);
    setPicking(false);
    const testablePorts = testedPorts.filter(canTest);
    // Without a testable port neither the countdown nor the test starts. The empty map makes the
    // rows show their badges and the button offer a new test.
    if (!testablePorts.length) return setCables(new Map());
    start();
    test.run(testablePorts);
  };
  const askToTest = () => {
    // On a smart switch `chosenNumbers` stays empty, as the picture isn't shown there, so the
    // check applies to managed switches only.
    if (!isLoq && !chosenNumbers.length) return toast.showCenterTips(t('switch.checkBeginNoports'));
    ask({
      title: t('common.notice'),
      message: t('switch.lineTestTip3'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: startTest }],
      closeOnBackdrop: true,
    });
  };
  // This return comes after all the hooks, which have to run in the same order whichever view is
  // drawn.
  if (isPicking) {
    return (
      <Screen
        foot={
          <Button type="primary" loading={test.isBusy} onPress={askToTest}>
            {t('switch.checkBegin')}
          </Button>
        }
      >
        <PortPicker params={route.params} chosenNumbers={chosenNumbers} onChoose={setChosenNumbers} />
      </Screen>
    );
  }
  // The test has ended, with results or with an error.
  const isOver = !!cables || !!fault;
  // Progress is the share of the estimated time that has passed: with 40 seconds in all and 30
  // left, it is 25 percent. If the test outlasts the estimate, the seconds disappear and the bar
  // stays full. After a test on a managed switch, the button leads back to the picture, where the
  // earlier choice is still marked; on a smart one it asks to test again at once.
  return (
    <Screen
      foot={
        test.isBusy ? undefined : (
          <Button type="primary" onPress={!isLoq && isOver ? () => setPicking(true) : askToTest}>
            {t(isOver ? 'switch.newCheck' : 'switch.checkBegin')}
          </Button>
        )
      }
    >
      {test.isBusy ? (
        <RunProgress
          figure={secondsLeft ? withUnit(secondsLeft, I18n.t('common.second')) : undefined}
          percent={(100 * (timeFor(testedPorts) - secondsLeft)) / timeFor(testedPorts)}
          title={t('switch.checkingNow')}
          note={t('switch.lineTestSooner')}
          needsPhone
        />
      ) : (
        <Notice tone={fault ? 'danger' : 'primary'} text={fault || t('switch.lineTestTip1')} />
      )}
      <Rows>
        {testedPorts.map((port) => {
          // The badge is left out only before a test, for ports that can be tested. Those that
          // can't show theirs from the start.
          const state = cableOf(port, cables, test.isBusy);
          return (
            <Row
              key={`${port.port} ${port.portName}`}
              title={t('switch.portLine', { orderEn: placeOf(port) })}
              note={state.statusReleaseText}
              right={cables || test.isBusy || !canTest(port) ? <CableBadge state={state} /> : undefined}
            />
          );
        })}
      </Rows>
    </Screen>
  );
}
