import { openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { overlays } from '#/core/overlays';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { useSimulator } from '#/testing/simulator';
import { restartPower } from './portActions';
import { switchInUse } from './switchInUse';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim, '/');

const shown = () => overlays.list().map(({ entry }) => entry.kind);
const answer = () => {
  const { entry } = overlays.list().at(-1) ?? {};
  if (entry?.kind === 'alert') entry.buttons.at(-1)?.onPress?.();
};

test("as long as nobody knows whether a port's power restarts, the page can't be pressed", async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation();
  await signIn();
  const { params, slots } = await openedSwitch(sim, 'Floor 1 switch', true);
  const port = portObjChangeToArray(await slots()).find(({ poeStatus }) => poeStatus === 'On');
  if (!port) throw new Error('It feeds nobody.');
  const meanwhile = new Promise<string[]>((resolve) => {
    line.fault = ({ route }) => (route.includes('poe/restart') ? async () => resolve(shown()) : undefined);
  });
  await restartPower(switchInUse(params), port, true, () => {});
  answer();
  expect(await meanwhile).toContain('element');
});
