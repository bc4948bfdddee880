import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { demandList } from '#/services/cloud/cloudCall';
import { getAttendanceLog } from '../events/eventCalls';

/** The reads of where the user has checked in begin their keys with this. */
export const CHECK_INS = 'check-ins';

export const readCheckIns = async () => demandList((await ensureSuccess(getAttendanceLog())).data);
