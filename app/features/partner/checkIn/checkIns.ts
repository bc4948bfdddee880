import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { demandList } from '#/services/cloud/cloudCall';
import { getAttendanceLog } from '../events/eventCalls';

export const CHECK_INS_KEY = 'check-ins';

export const readCheckIns = async () => demandList((await ensureSuccess(getAttendanceLog())).data);
