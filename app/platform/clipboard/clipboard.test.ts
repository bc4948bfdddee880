import { Platform } from 'react-native';
import { clipboard } from './index';

const mockRead = jest.fn();
jest.mock('expo-clipboard', () => ({ getStringAsync: () => mockRead() }));

test('the clipboard is read again once the application is in front, but not on an iPhone, which would ask the user', async () => {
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
