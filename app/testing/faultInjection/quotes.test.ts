import { saveCamera, toScreenRow } from '#/features/schemes/delivery/edit/cameraRows';
import { addRow, readRows, removeRow, reportLists } from '#/features/schemes/delivery/edit/listRows';
import { saveReport, storeDate } from '#/features/schemes/delivery/edit/reportForm';
import { setDeliveryTeamInfo } from '#/features/schemes/delivery/reportCalls';
import { makeScheme } from '#/features/schemes/making/makeScheme';
import { copyQuote, deleteQuote } from '#/features/schemes/making/savedSchemes';
import type { SchemeDeviceRow } from '#/features/schemes/making/schemeRecords';
import { getSchemeList } from '#/features/schemes/making/schemeService';
import { blankItem, rowOf } from '#/features/schemes/result/edit/ownItems';
import { storeQuote } from '#/features/schemes/result/quoteChanges';
import { addRows } from '#/features/schemes/result/quoteRows';
import { networkOf } from '#/model/signIn.fixture';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';

const wish = { scene: '酒店', grade: 'Budget' };

const make = async () => {
  const made = await makeScheme({}, 'Seaview', true, wish);
  if (made.kind !== 'made') throw new Error(made.kind);
  return made.result;
};

const edition = 'default';

const networkWithReport = (sim: Sim) => networkOf(sim, 'harborview0001');

testEveryCut({
  'a quote is made': {
    edition,
    open: async () => {
      await getSchemeList(1, 10);
      const begun = {};
      return () => makeScheme(begun, 'Seaview', true, wish);
    },
  },
  'a quote is copied': {
    edition,
    open: async () => {
      const { schemeId } = await make();
      const begun = {};
      return () => copyQuote(begun, schemeId);
    },
  },
  'a quote is deleted': {
    edition,
    open: async () => {
      const { schemeId } = await make();
      return () => deleteQuote(schemeId);
    },
  },
  'a quote gets an item of its own': {
    edition,
    open: async () => {
      const quote = await make();
      const cable = { ...blankItem(0), model: 'Cable', num: 3, unit: 'reel', marketPrice: '99.90' };
      const edited = addRows({ ...quote, projectName: 'Harbour' }, [rowOf(cable) as SchemeDeviceRow]);
      return () => storeQuote(quote, edited);
    },
  },
  'a report gets another title and copyright line': {
    open: async (sim) => {
      const network = networkWithReport(sim);
      return () => saveReport(network, { reportTitle: 'Harbor Wi-Fi', rightsReserved: 'Brightline 2026' });
    },
  },
  'a report gets another date': {
    open: async (sim) => {
      const network = networkWithReport(sim);
      return () => storeDate(network, new Date(2031, 4, 6));
    },
  },
  'a person joins the team of a report': {
    open: async (sim) => {
      const network = networkWithReport(sim);
      const groupId = network.nimboGroupId;
      const ana = { username: 'Ana', title: 'Planner', phone: '' };
      const begun = {};
      return () => addRow(begun, network, reportLists.team, ana, () => setDeliveryTeamInfo({ groupId, ...ana }));
    },
  },
  'a camera in a report gets another place': {
    edition,
    open: async (sim) => {
      const network = networkWithReport(sim);
      const gate = { manufacture: 'Velwick', productClass: 'VD-420', productType: '', count: '2', remark: 'Gate' };
      await saveCamera({}, network, {}, gate);
      const [before] = (await readRows(network, reportLists.cameras)).map(toScreenRow);
      if (!before) throw new Error('There is no camera.');
      const begun = {};
      return () => saveCamera(begun, network, before, { ...before, remark: 'Yard' });
    },
  },
  'a camera leaves a report': {
    edition,
    open: async (sim) => {
      const network = networkWithReport(sim);
      const gate = { manufacture: 'Velwick', productClass: 'VD-420', productType: '', count: '2', remark: 'Gate' };
      await saveCamera({}, network, {}, gate);
      const [camera] = await readRows(network, reportLists.cameras);
      return () => removeRow(network, reportLists.cameras, camera?.id ?? '', 'deliveryReport.deleteMonitorFail');
    },
  },
});
