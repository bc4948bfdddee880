/*
 * Renders the page with its lists and logo replaced by nothing, saves twice, and compares what
 * each save passed on.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import EditDeliveryReportPdf from './EditDeliveryReportPdf';
import { saveReport } from './reportForm';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => undefined }));
jest.mock('./CameraRows', () => ({ CameraRows: () => null }));
jest.mock('./DeviceRows', () => ({ DeviceRows: () => null }));
jest.mock('./LogoCard', () => ({ LogoCard: () => null }));
jest.mock('./TeamRows', () => ({ TeamRows: () => null }));
// The stored report is empty and there at once, so the form shows without waiting. The other
// exports stay real, as the page also uses `queryClient`.
jest.mock('#/core/useRead', () => ({
  ...jest.requireActual('#/core/useRead'),
  useRead: () => ({ data: {} }),
}));
// Only the call that stores is replaced; merging and checking the values run as in the app.
jest.mock('./reportForm', () => ({
  ...jest.requireActual('./reportForm'),
  saveReport: jest.fn(),
}));

test('a save sends only what was typed since the last one', async () => {
  const params = { network: { lnid: 'office', networkName: 'Office' }, unsaved: {} };
  render(<EditDeliveryReportPdf route={{ key: 'edit', name: 'EditDeliveryReportPdf', params }} />);
  jest.mocked(saveReport).mockResolvedValue();
  const type = (key: string, text: string) =>
    fireEvent.changeText(screen.getByLabelText(I18n.t(`deliveryReport.${key}`)), text);
  // The async `act` lets the save finish and clear the typed values before the next text is typed.
  // Otherwise the title could be sent again.
  const save = () => act(async () => fireEvent.press(screen.getByText(I18n.t('common.save'))));
  type('reportTitle', 'Mine');
  await save();
  type('introduction', 'Five rooms');
  await save();
  expect(jest.mocked(saveReport).mock.calls.map(([, typed]) => typed)).toEqual([
    { reportTitle: 'Mine' },
    { projectIntroduction: 'Five rooms' },
  ]);
});
