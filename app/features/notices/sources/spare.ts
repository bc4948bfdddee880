import { alarmTypes } from './alarmLogs';

// Nobody uses this today.

/** Alarms of smart switches. */
export const loqWarningTypes = [7003, 7004, 7006, 7007, 7008, 7009, 7010, 7002, alarmTypes.switchDhcp];
