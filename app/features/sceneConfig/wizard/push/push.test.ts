import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type DeviceLog, reTryNimboCmd, setSceneConfig } from '#/services/cloud/sceneConfig';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../../simulator/world';
import { followPush, type PushState } from './followPush';
import { changeRules, type PushRules, sceneRules } from './pushRules';
import { readCommands } from './readCommands';

describe('a push to the devices of an office', () => {
  const sim = useSimulator({ speed: 10 });
  let network: NetworkRecord;
  let gateway: Device;
  let access: Device;
  let run: ReturnType<typeof followPush> | undefined;
  let state: PushState | undefined;

  beforeAll(async () => {
    for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
    await signIn();
    network = networkOf(sim, 'maplestreet001');
    const ownDevices = sim.world.devices.filter(({ networkId }) => networkId === 'maplestreet001');
    gateway = ownDevices.find(({ productType }) => productType === 'VUX') as Device;
    access = ownDevices.find(({ productType }) => productType === 'LOQ') as Device;
  });
  afterEach(() => run?.stop());

  /** Sends commands to the gateway and the switch, and follows them. */
  const push = async () => {
    state = undefined;
    Object.assign(sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.documents ?? {}, { sceneLog: [] });
    const since = Date.now();
    const rows = [
      { sn: gateway.serialNumber, gwFlowIpPolicyReq: [] },
      { sn: access.serialNumber, swEnableLgpReq: true, swEnalbeDhcpSnoopingReq: true },
    ];
    expect(await setSceneConfig(network.nimboGroupId, 'SMB', '', rows)).toMatchObject({ success: true });
    run = followPush(
      () => readCommands(network, since),
      sceneRules,
      30,
      (next) => {
        state = next;
      },
    );
  };
  const until = async (isThere: (current: PushState) => boolean) => {
    const end = Date.now() + 8000;
    while (!(state && isThere(state))) {
      if (Date.now() > end) throw new Error(`still ${JSON.stringify(state)}`);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    return state;
  };

  test('is done when every command is, also repeated ones', async () => {
    access.documents.sceneFault = 'DHCP snooping';
    await push();
    const { commands, secondsLeft } = await until(({ phase }) => phase === 'ended');
    const failed = commands.filter(({ status }) => status === 'FAIL');
    expect(failed).toMatchObject([{ devSn: access.serialNumber, execTypeName: 'DHCP snooping' }]);
    expect(secondsLeft).toBeGreaterThan(20);

    // The switch's other commands have succeeded before, so only a repetition of this one counts.
    run?.waitAgain(failed);
    await until(({ commands: currentCommands }) => currentCommands.some(({ status }) => status === 'QUEUE'));
    expect(state?.phase).toBe('following');
    delete access.documents.sceneFault;
    await reTryNimboCmd(access.serialNumber, { confs: [] });
    expect((await until(({ phase }) => phase === 'done')).share).toBe(1);
  });

  test('waits once more for a device that has come back', async () => {
    access.status = 'OFF';
    await push();
    const { commands } = await until(({ phase }) => phase === 'ended');
    expect(commands.map(({ status }) => status)).toContain('OFFLINE');
    run?.waitAgain([]);
    access.status = 'ON';
    await until(({ phase }) => phase === 'done');
  });
});

describe('by the clock', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const command = (id: number, status: DeviceLog['status']): DeviceLog => ({ id, devSn: 'a', status, createTime: 1 });
  /** Follows these commands for some seconds. `now` returns the latest state. */
  const follow = async (
    commands: DeviceLog[] | undefined,
    rules: PushRules,
    seconds: number,
    maxSeconds = rules.maxSeconds,
  ) => {
    const states: PushState[] = [];
    const run = followPush(
      async () => commands,
      rules,
      maxSeconds,
      (state) => states.push(state),
    );
    await jest.advanceTimersByTimeAsync(seconds * 1000);
    return { run, now: () => states.at(-1) };
  };

  test.each<[string, DeviceLog[] | undefined, PushRules, number, Partial<PushState>]>([
    [
      'what isn’t needed doesn’t count',
      [command(1, 'SUCCESS'), command(2, 'NO_NEED')],
      sceneRules,
      1,
      { phase: 'done' },
    ],
    ['an offline device keeps a scene from being done', [command(1, 'OFFLINE')], sceneRules, 1, { phase: 'ended' }],
    [
      'an offline device doesn’t keep a change from being done',
      [command(1, 'OFFLINE')],
      changeRules,
      12,
      { phase: 'done', offline: 1 },
    ],
    ['a scene waits for its first command', [], sceneRules, 12, { phase: 'following', share: 0 }],
    ['the time is up', [command(1, 'RUNNING')], changeRules, 61, { phase: 'ended', secondsLeft: 0 }],
  ])('%s', async (_, commands, rules, seconds, expected) => {
    const { run, now } = await follow(commands, rules, seconds);
    expect(now()).toMatchObject(expected);
    run.stop();
  });

  const refused = { ...command(1, 'FAIL'), execTypeName: 'VLAN' };
  const repetition = { ...refused, id: 2, status: 'SUCCESS' as DeviceLog['status'], createTime: 2 };
  test.each<[string, DeviceLog[], DeviceLog[], PushState['phase']]>([
    ['its repetition never reached the device', [refused], [{ ...repetition, status: 'OFFLINE' as const }], 'ended'],
    ['another type was repeated', [refused], [{ ...repetition, execTypeName: 'Wi-Fi' }], 'ended'],
    ['all are repeated', [refused], [repetition], 'done'],
  ])('only its repetition replaces a refused command: %s', async (_, firstCommands, repetitions, phase) => {
    const log = [command(0, 'SUCCESS'), ...firstCommands];
    const { run, now } = await follow(log, changeRules, 1);
    run.waitAgain(firstCommands);
    log.unshift(...repetitions);
    await jest.advanceTimersByTimeAsync(20_000);
    expect(now()).toMatchObject({ phase });
    expect(now()?.commands.some(({ status }) => status === 'FAIL')).toBe(phase === 'ended');
    run.stop();
  });

  test('a command that is refused several times is done with its last repetition', async () => {
    const log = [refused];
    const { run, now } = await follow(log, changeRules, 1);
    for (const next of [
      { ...repetition, status: 'FAIL' as const },
      { ...repetition, id: 3, createTime: 3 },
    ]) {
      run.waitAgain(now()?.commands.filter(({ status }) => status === 'FAIL') ?? []);
      log.unshift(next);
      await jest.advanceTimersByTimeAsync(2000);
    }
    expect(now()).toMatchObject({ phase: 'done', commands: [{ id: 3 }] });
    run.stop();
  });

  test('without a connection at the end, the cloud is asked until it answers', async () => {
    let isCut = true;
    const read = async () => {
      if (isCut) throw new Error('no connection');
      return [command(1, 'SUCCESS')];
    };
    let state: PushState | undefined;
    const run = followPush(read, sceneRules, 20, (next) => {
      state = next;
    });
    await jest.advanceTimersByTimeAsync(25_000);
    expect(state).toMatchObject({ phase: 'ended', isLost: true });
    isCut = false;
    await jest.advanceTimersByTimeAsync(2000);
    expect(state).toMatchObject({ phase: 'done', isLost: false });
    run.stop();
  });

  test('time stands still while the cloud doesn’t answer, until the user goes on', async () => {
    const { run, now } = await follow(undefined, changeRules, 50);
    expect(now()).toMatchObject({ isLost: true, phase: 'following' });
    const secondsLeft = now()?.secondsLeft;
    await jest.advanceTimersByTimeAsync(100_000);
    expect(now()).toMatchObject({ isLost: true, secondsLeft });
    run.goOn();
    await jest.advanceTimersByTimeAsync(1000);
    expect(now()).toMatchObject({ isLost: false, secondsLeft: Number(secondsLeft) - 1 });
    run.stop();
  });
});
