import { maySave } from './downloadImgCommon';

const mockAsked: string[] = [];
jest.mock('#/platform/phone', () => ({
  ...jest.requireActual('#/platform/phone'),
  requestPermission: async ({ type }: { type: string }) => {
    mockAsked.push(type);
    return { success: true, msg: '' };
  },
}));

test('to save a picture, the application asks only for the right to add pictures', async () => {
  expect(await maySave()).toBe(true);
  expect(mockAsked).toEqual(['savePictures']);
});
