import { type PermissionType, requestPermission } from './index';

const mockAsked = jest.fn();
jest.mock('expo-media-library', () => ({
  getPermissionsAsync: async (writeOnly = false) => {
    mockAsked(writeOnly ? 'to add' : 'to read');
    return { granted: false, canAskAgain: false };
  },
}));

test('an iPhone needs no permission for picking pictures, only for adding them', async () => {
  const may = async (type: PermissionType) => (await requestPermission({ type, tipTextPre: '' })).success;
  expect([await may('pictures'), await may('savePictures')]).toEqual([true, false]);
  expect(mockAsked.mock.calls).toEqual([['to add']]);
});
