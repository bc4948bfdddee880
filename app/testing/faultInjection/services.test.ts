import { I18n } from '#/core/text/I18n';
import { type CameraInUse, removeCamera, restartCamera } from '#/features/netServices/cameras/cameraPort';
import { readCamerasByTraffic, recogniseCameras } from '#/features/netServices/cameras/cameras';
import { addRecorder, changeRecorder, deleteRecorder, readRecorders } from '#/features/netServices/cameras/recorders';
import { closeRemoteAccess, openRemoteAccess, readRecorderAccess } from '#/features/netServices/cameras/remoteAccess';
import { deletePoster, readSsidsAndPosters, savePoster } from '#/features/netServices/posters/posters';
import type { CloudPrinterRecord } from '#/features/netServices/printers/cloudPrinterApi';
import { emptyForm } from '#/features/netServices/printers/printerForm';
import { readPrinters, removePrinter, savePrinter } from '#/features/netServices/printers/printers';
import { changeVpn, startVpn } from '#/features/netServices/vpn/vpnSettings';
import { changedUsers, sendUsers } from '#/features/netServices/vpn/vpnUsers';
import { endRemoteAccess, readRemoteAccess as readVpn, readVpnAccounts } from '#/model/vpn/remoteAccess';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, OFFICE, openNetwork } from './places';

const recorderIn = ({ world }: Sim) =>
  world.clients.find(({ lanId, kind }) => lanId === 'hotel' && kind === 'nvr')?.ip ?? '';

/** Opens the hotel, and adds a recorder to its list. */
const openRecorder = async (sim: Sim) => {
  const network = await openNetwork(sim, HOTEL);
  const login = { nvrUser: 'admin', nvrPwd: 'Network-2026', nvrManufacturer: 'Velwick' };
  const fields = { nvrName: 'Bar', nvrIp: recorderIn(sim), ...login };
  await addRecorder(network, fields);
  const [recorder] = await readRecorders(network);
  if (!recorder) throw new Error('The recorder was not added.');
  return { network, recorder };
};

const openCamera = async (sim: Sim): Promise<CameraInUse> => {
  const network = await openNetwork(sim, HOTEL);
  await recogniseCameras(network, { stop: false });
  const frozen = (await readCamerasByTraffic(network)).find(({ isOnline }) => !isOnline);
  if (!frozen) throw new Error('All cameras are well.');
  const { mac, name, ...place } = frozen;
  return { network, ipcMac: mac, ipcName: name, ...place };
};

const printerAt = ({ world }: Sim): CloudPrinterRecord => ({
  ...emptyForm,
  ...{ manufactor: 'VELWICK', manufactName: 'Velwick', productClass: 'JetDesk 310', driver: 'velwick-pcl6' },
  linkModeIndex: 0,
  printerIp: world.clients.find(({ kind, lanId }) => kind === 'printer' && lanId === 'office')?.ip ?? '',
  labelName: 'Front desk',
});

const texts = { materialNote: 'simple', materialTitle: 'Stay a while' };

/** Opens the poster of one of the office's Wi-Fis. The other Wi-Fi gets one first. */
const makePoster = async (sim: Sim) => {
  const network = await openNetwork(sim, OFFICE);
  const [ssid, otherSsid] = (await readSsidsAndPosters(network)).ssids;
  if (!ssid || !otherSsid) throw new Error('The office lacks a Wi-Fi.');
  const save = (wifi: typeof ssid, materialTitle = texts.materialTitle) =>
    savePoster(network, wifi, { ...texts, materialTitle }, { ...texts, materialTitle, picture: null });
  await save(otherSsid);
  return { network, ssid, save: (slogan?: string) => save(ssid, slogan) };
};

const CLINIC = 'riverside00001';

const vpnForm = { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'Clinic-Key' };

const user = (account: string) => ({ account, password: `${account}-2026` });

/** Switches on the clinic's VPN with one user, and opens it. */
const openVpn = async (sim: Sim) => {
  const network = await openNetwork(sim, CLINIC);
  await startVpn(network, vpnForm, (await readVpn(network)).wanConfig[0]);
  await sendUsers(network, changedUsers({}, { chen: user('chen') }));
  return { network, first: (await readVpn(network)).vpnBaseInfo };
};

const withVpn = async (sim: Sim, button: (opened: Awaited<ReturnType<typeof openVpn>>) => Button) =>
  button(await openVpn(sim));

testEveryCut({
  'a recorder gets another name': {
    open: async (sim) => {
      const { network, recorder } = await openRecorder(sim);
      return () => changeRecorder(network, recorder.id, { nvrName: 'Lobby' });
    },
  },
  'a recorder gets another password': {
    open: async (sim) => {
      const { network, recorder } = await openRecorder(sim);
      return () => changeRecorder(network, recorder.id, { nvrPwd: 'New-2026' });
    },
    // The password can't be read back: the user learns that the result is unknown, and sends it again.
    harmless: /^All is done|cannot be seen/,
  },
  "a recorder's page is opened to the outside": {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => openRemoteAccess(network, recorderIn(sim));
    },
  },
  "a recorder's page is closed to the outside": {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      await openRemoteAccess(network, recorderIn(sim));
      const access = await readRecorderAccess(network, recorderIn(sim));
      if (!access) throw new Error('It was not opened.');
      return () => closeRemoteAccess(network, access, recorderIn(sim));
    },
  },
  'a frozen camera is restarted': {
    open: async (sim) => {
      const camera = await openCamera(sim);
      return async () => {
        if (!(await restartCamera(camera))) throw new Error(I18n.t('common.notSeenYet'));
      };
    },
    // The camera comes back by itself, and its page shows that. Another press restarts it once more.
    harmless: /^All is done|^The line works|^After the second press/,
    orders: /poe.restart/,
  },
  'a poster is deleted': {
    open: async (sim) => {
      const { network, ssid, save } = await makePoster(sim);
      await save();
      return async () => {
        const { warning } = await deletePoster(network, ssid);
        if (warning) throw new Error(warning);
      };
    },
  },
  'a recorder joins the list': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const login = { nvrUser: 'admin', nvrPwd: 'Network-2026', nvrManufacturer: 'Velwick' };
      const draft = {};
      return () => addRecorder(network, { nvrName: 'Bar', nvrIp: recorderIn(sim), ...login }, draft);
    },
  },
  'a recorder is deleted': {
    open: async (sim) => {
      const { network, recorder } = await openRecorder(sim);
      return () => deleteRecorder(network, recorder);
    },
  },
  'a camera is removed': {
    open: async (sim) => {
      const camera = await openCamera(sim);
      return () => removeCamera(camera);
    },
    // The simulated cloud records the removal once more.
    harmless: /goneCameras/,
  },
  'a printer is added': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      const draft = {};
      return () => savePrinter(network, emptyForm, printerAt(sim), draft);
    },
    // The printer's code for others is made when it is first shared.
    harmless: /printCode/,
  },
  'a printer is removed': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      await savePrinter(network, emptyForm, printerAt(sim));
      const [printer] = await readPrinters(network);
      if (!printer) throw new Error('The printer was not added.');
      return () => removePrinter(network, printer);
    },
  },
  'a poster is made': {
    open: async (sim) => {
      const { save } = await makePoster(sim);
      return () => save();
    },
  },
  'a poster gets another slogan': {
    open: async (sim) => {
      const { save } = await makePoster(sim);
      await save();
      return () => save('Come again');
    },
  },
  'the VPN is switched on': {
    open: async (sim) => {
      const network = await openNetwork(sim, CLINIC);
      const [line] = (await readVpn(network)).wanConfig;
      return () => startVpn(network, vpnForm, line);
    },
  },
  'the VPN gets another key': {
    open: (sim) =>
      withVpn(
        sim,
        ({ network, first }) =>
          () =>
            changeVpn(network, first, { ...first, secretKey: 'New-Key' }),
      ),
  },
  'the VPN gets users and loses one': {
    open: async (sim) => {
      const { network } = await openVpn(sim);
      const known = await readVpnAccounts(network);
      const wanted = { rina: user('rina'), oto: user('oto') };
      return () => sendUsers(network, changedUsers(known, wanted));
    },
  },
  'the VPN is switched off': {
    open: (sim) =>
      withVpn(
        sim,
        ({ network }) =>
          () =>
            endRemoteAccess(network),
      ),
  },
});
