import type { useFaultyLine } from '#/model/faultyLine.fixture';

/**
 * Makes a device busy when it is looked at for the first time. Returns a list that records all looks and writes from
 * now on.
 */
export const withBusyDevice = (line: ReturnType<typeof useFaultyLine>): string[] => {
  const running = { id: 1, devSn: 'QKVUX', status: 'RUNNING', createTime: Date.now() };
  const asked: string[] = [];
  line.fault = ({ method, route }) => {
    const isLook = /exec_device_log/.test(route);
    if (isLook || method !== 'GET') asked.push(isLook ? 'look' : 'write');
    return isLook && asked.length === 1 ? { code: 0, execDevLogs: [running] } : undefined;
  };
  return asked;
};
