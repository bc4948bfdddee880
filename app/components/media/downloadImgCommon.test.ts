import { maySave } from './downloadImgCommon';

const mockAsked: string[] = [];
jest.mock('#/platform/phone', () => ({
  ...jest.requireActual('#/platform/phone'),
  requestPermission: async ({ type }: { type: string }) => {
    mockAsked.push(type);
    return { success: true, msg: '' };
  },
}));

test('who saves a picture is not asked for the others in his album', async () => {
  expect(await maySave()).toBe(true);
  expect(mockAsked).toEqual(['savePictures']);
});
