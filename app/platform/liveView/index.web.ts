import { systemSheet } from '../systemSheet';
import type { LiveView, LiveViewEvent } from './types';

export type * from './types';

const listeners = new Set<(event: LiveViewEvent) => void>();

export const liveView: LiveView = {
  isBuiltIn: () => true,
  start: async (_activity, record) => {
    const roomId = `${JSON.parse(record).roomId ?? ''}`;
    const choices = [{ value: 'closeVideo', label: 'End the call' }];
    const choice = await systemSheet({ title: 'Live view', message: `Room ${roomId}`, choices });
    for (const listener of [...listeners]) listener({ type: choice?.value ?? 'clickReturn', roomId });
  },
  addLiveViewListener: (listener) => {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};
