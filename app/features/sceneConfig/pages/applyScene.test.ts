import { impatiently } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { applyScene } from './applyScene';
import { takeWireless } from './edits';
import { loadScene } from './loadScene';
import { newWireless } from './openItem';

const sim = useSimulator({ speed: 20 });

test('who applies a scene while the devices still take that of a colleague loses nothing of his', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  const to = { network, sceneSelected: 'office', opsid: -1, isFirstEnter: false };
  const source = { network, sceneSelected: 'office', masterType: 'ovra', isFirstEnter: false, isSetUp: true } as const;
  const open = async (ssidName: string, vlan: string) => {
    const scene = await loadScene(source, () => {});
    const item = newWireless(scene);
    const ipRange = { ...item.ipRange, ipaddr: `192.168.${vlan}.1` };
    const wireCfg = { ...item.wireCfg, ssidName, ssidPassword: 'Maple-2026' };
    return takeWireless(scene, { ...item, vlan, ipRange, wireCfg });
  };
  const [theirs, own] = [await open('Terrace', '41'), await open('Bar', '42')];
  const names = () => {
    const office = sim.world.lans.find(({ id }) => id === 'office');
    return office?.documents.wireless.ssidList.map(({ ssidName }: { ssidName: string }) => ssidName);
  };
  await applyScene(to, theirs);
  await impatiently(() => applyScene(to, own));
  while (!names().includes('Bar')) await new Promise((resolve) => setTimeout(resolve, 100));
  expect(names()).toContain('Terrace');
});
