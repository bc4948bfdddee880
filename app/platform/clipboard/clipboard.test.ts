import { Platform } from 'react-native';
import { clipboard } from './index';

const mockRead = jest.fn();
jest.mock('expo-clipboard', () => ({ getStringAsync: () => mockRead() }));

test('Android is asked again once the application is in front, and an iPhone, which would ask the user, is not', async () => {
  jest.useFakeTimers();
  const read = async (OS: typeof Platform.OS) => {
    jest.replaceProperty(Platform, 'OS', OS);
    mockRead.mockReset().mockResolvedValueOnce('').mockResolvedValue('An offer');
    const text = clipboard.getString();
    await jest.advanceTimersByTimeAsync(2000);
    return text;
  };
  expect([await read('android'), await read('ios')]).toEqual(['An offer', '']);
});
